import type { TextModel } from "@/api/models";
import { IMAGE_MODELS } from "@/models/media-models";

import { answeringFace, createFaceMemory } from "./answering-face";

const model = (id: string) => ({ id, icon: `${id}.png` }) as TextModel;
const [painter] = IMAGE_MODELS;

test.each([
  { name: "nobody while the settings load", face: answeringFace(undefined, model("a"), undefined), key: undefined },
  { name: "nobody while the model is unknown", face: answeringFace(false, undefined, painter), key: undefined },
  { name: "the chosen model", face: answeringFace(false, model("a"), undefined), key: "a" },
  { name: "the assistant itself", face: answeringFace(true, model("a"), undefined), key: "auto" },
  { name: "with the one that paints", face: answeringFace(true, undefined, painter), key: `auto+${painter?.id}` },
])("$name answers", ({ face, key }) => expect(face?.key).toBe(key));

test("the assistant's face is its own icon, whichever model would answer", () =>
  expect(answeringFace(true, model("a"), undefined)?.lead.icon).toBeUndefined());

test("only a choice of the user's is announced", () => {
  const models = [model("a"), model("b")];
  const memory = createFaceMemory();
  memory.start(1000);
  expect(memory.announce(undefined, models, 2000)).toBe(false);
  expect(memory.announce("a", models, 2000)).toBe(false);
  expect(memory.announce("b", models, 2000)).toBe(true);
  expect(memory.announce("b", models, 2000)).toBe(false);
  expect(memory.announce("a", [...models], 2000)).toBe(false);
});

test("nothing is announced while the app starts", () => {
  const models = [model("a"), model("b")];
  const memory = createFaceMemory();
  memory.start(1000);
  memory.announce("a", models, 1000);
  expect(memory.announce("b", models, 1699)).toBe(false);
  expect(memory.announce("a", models, 1700)).toBe(true);
});
