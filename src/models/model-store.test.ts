import type { TextModel } from "@/api/models";

import { findMediaModelInText } from "./media-models";
import { effectiveModel } from "./model-store";

const model = (id: string, fields: Partial<TextModel> = {}): TextModel => ({
  id,
  label: id,
  archived: false,
  default: false,
  paid: false,
  isNew: false,
  importance: 0,
  ...fields,
});

const LIST = [
  model("dear", { paid: true }),
  model("free"),
  model("usual", { default: true }),
  model("old", { archived: true }),
];

test.each<{ name: string; state: Parameters<typeof effectiveModel>[0]; answers?: string }>([
  { name: "the picked model", state: { models: LIST, pickedModel: "old", accountModel: "dear" }, answers: "old" },
  { name: "the account's model", state: { models: LIST, accountModel: "dear" }, answers: "dear" },
  {
    name: "the default when the picked one has gone",
    state: { models: LIST, pickedModel: "gone", accountModel: "dear" },
    answers: "usual",
  },
  { name: "the first free one without a default", state: { models: LIST.slice(0, 2) }, answers: "free" },
  { name: "the first when all cost", state: { models: LIST.slice(0, 1) }, answers: "dear" },
  { name: "none of an empty list", state: { models: [], pickedModel: "dear" }, answers: undefined },
])("answers: $name", ({ state, answers }) => expect(effectiveModel(state)).toBe(answers));

test.each([
  { text: "Made with Nano Banana 2 Lite", label: "Nano Banana 2 Lite" },
  { text: "FLUX 3 or Kling V3", label: "Kling V3" },
  { text: "seedance 2.0", label: undefined },
])("“$text” names $label", ({ text, label }) => expect(findMediaModelInText(text)?.label).toBe(label));
