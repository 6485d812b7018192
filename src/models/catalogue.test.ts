import { QueryClient } from "@tanstack/react-query";

import type { TextModel } from "@/api/models";
import { QO } from "@/api/queries";

import { currentModelChoice } from "./catalogue";
import { findMediaModelInText } from "./media-models";
import { useModel } from "./model-store";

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

test.each<{ name: string; models: TextModel[]; picked?: string; account?: string; expected?: string }>([
  { name: "the picked model", models: LIST, picked: "old", account: "dear", expected: "old" },
  { name: "the account's model", models: LIST, account: "dear", expected: "dear" },
  {
    name: "the default when the picked one has gone",
    models: LIST,
    picked: "gone",
    account: "dear",
    expected: "usual",
  },
  { name: "the first free one without a default", models: LIST.slice(0, 2), expected: "free" },
  { name: "the first when all cost", models: LIST.slice(0, 1), expected: "dear" },
  { name: "the app's own default when the catalogue is empty", models: [], expected: "gpt-6-luna" },
])("selects $name", ({ models, picked, account, expected }) => {
  const client = new QueryClient();
  client.setQueryData(QO.ModelCatalog.queryKey, models);
  client.setQueryData(QO.UserSettings.queryKey, { data: { aiModel: account } });
  useModel.setState({ pickedModel: picked });
  expect(currentModelChoice(client)?.model).toBe(expected);
  client.clear();
});

test.each([
  { text: "Made with Nano Banana 2 Lite", label: "Nano Banana 2 Lite" },
  { text: "FLUX 3 or Kling V3", label: "Kling V3" },
  { text: "seedance 2.0", label: undefined },
])("“$text” names $label", ({ text, label }) => expect(findMediaModelInText(text)?.label).toBe(label));
