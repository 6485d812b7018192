import type { TextModel } from "@/api/models";
import { IMAGE_MODELS } from "@/models/media-models";

import { answeringModels, trackShownModels } from "./answering-models";

const model = (id: string) => ({ id, icon: `${id}.png` }) as TextModel;
const [imageModel] = IMAGE_MODELS;

test.each([
  {
    name: "no model while the settings load",
    models: answeringModels(undefined, model("a"), undefined),
    key: undefined,
  },
  { name: "no model while it is unknown", models: answeringModels(false, undefined, imageModel), key: undefined },
  { name: "the chosen model", models: answeringModels(false, model("a"), undefined), key: "a" },
  { name: "magic", models: answeringModels(true, model("a"), undefined), key: "auto" },
  {
    name: "magic with an image model",
    models: answeringModels(true, undefined, imageModel),
    key: `auto+${imageModel?.id}`,
  },
])("$name answers", ({ models, key }) => expect(models?.key).toBe(key));

test("magic has its own icon, whichever model would answer", () =>
  expect(answeringModels(true, model("a"), undefined)?.lead.icon).toBeUndefined());

test("only the user's choice counts as a new one", () => {
  const models = [model("a"), model("b")];
  const shownModels = trackShownModels();
  shownModels.start(1000);
  expect(shownModels.isNewChoice(undefined, models, 2000)).toBe(false);
  expect(shownModels.isNewChoice("a", models, 2000)).toBe(false);
  expect(shownModels.isNewChoice("b", models, 2000)).toBe(true);
  expect(shownModels.isNewChoice("b", models, 2000)).toBe(false);
  expect(shownModels.isNewChoice("a", [...models], 2000)).toBe(false);
});

test("no choice counts as new while the app starts", () => {
  const models = [model("a"), model("b")];
  const shownModels = trackShownModels();
  shownModels.start(1000);
  shownModels.isNewChoice("a", models, 1000);
  expect(shownModels.isNewChoice("b", models, 1699)).toBe(false);
  expect(shownModels.isNewChoice("a", models, 1700)).toBe(true);
});
