import type { TextModel } from "@/api/models";
import { foldCase } from "@/utils/fold-case";

import { IMAGE_MODELS, VIDEO_MODELS } from "../media-models";

/** What the picker can be narrowed to: a kind of model, or what text models are good at. */
export type ModelFilter = "all" | "image" | "video" | "reasoning" | "coding" | "writing" | "speed";

const MAGIC_KEYWORDS = ["auto", "magic", "zephal magic"];

const normalize = (query: string) => foldCase(query.trim());

function admits(filter: ModelFilter, { filters = [] }: TextModel): boolean {
  return filter === "all" || filters.some((tag) => tag.toLowerCase() === filter);
}

/** The ids of the models whose name holds the query, among those that the filter admits. */
export function findModels(textModels: readonly TextModel[], query: string, filter: ModelFilter): ReadonlySet<string> {
  const admitted = [
    ...textModels.filter((model) => admits(filter, model)),
    ...(filter === "all" || filter === "image" ? IMAGE_MODELS : []),
    ...(filter === "all" || filter === "video" ? VIDEO_MODELS : []),
  ];
  const wanted = normalize(query);
  return new Set(admitted.filter(({ label }) => foldCase(label).includes(wanted)).map(({ id }) => id));
}

/** Whether the query may mean magic, which also has a name in the user's language. */
export function findsMagic(query: string, filter: ModelFilter, name: string): boolean {
  const wanted = normalize(query);
  return filter === "all" && [...MAGIC_KEYWORDS, foldCase(name)].some((keyword) => keyword.includes(wanted));
}
