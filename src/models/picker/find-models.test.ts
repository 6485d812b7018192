import type { TextModel } from "@/api/models";

import { findModels, findsMagic, type ModelFilter } from "./find-models";

const model = (id: string, label: string, filters: string[], archived = false): TextModel => ({
  id,
  label,
  filters,
  archived,
  default: false,
  paid: false,
  isNew: false,
  importance: 0,
});

const MODELS = [
  model("luna", "GPT-6 Luna", ["Speed", "writing"]),
  model("image", "Image Reader", ["reasoning", "image"]),
  model("old", "GPT-5", ["writing"], true),
];

test.each<{ query: string; filter: ModelFilter; found: string[] }>([
  { query: " GPT image 2 ", filter: "all", found: ["gpt-image-2.5-medium", "gpt-image-2-medium"] },
  { query: "gpt image 2", filter: "video", found: [] },
  { query: "gpt-", filter: "all", found: ["luna", "old"] },
  { query: "", filter: "speed", found: ["luna"] },
  { query: "", filter: "coding", found: [] },
  { query: "kling", filter: "video", found: ["fal-ai/kling-video/v3/standard/text-to-video"] },
  { query: "İMAGE", filter: "image", found: ["gpt-image-2.5-medium", "gpt-image-2-medium"] },
])("“$query” among $filter finds $found", ({ query, filter, found }) => {
  expect([...findModels(MODELS, query, filter)]).toEqual(found);
});

test.each<{ query: string; filter: ModelFilter; isFound: boolean }>([
  { query: "", filter: "all", isFound: true },
  { query: " ZEPHAL", filter: "all", isFound: true },
  { query: "zaub", filter: "all", isFound: true },
  { query: "automatic", filter: "all", isFound: false },
  { query: "magic", filter: "speed", isFound: false },
])("“$query” among $filter finds magic: $isFound", ({ query, filter, isFound }) => {
  expect(findsMagic(query, filter, "Zauberei")).toBe(isFound);
});
