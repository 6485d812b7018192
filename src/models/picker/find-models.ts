import type { TextModel } from "@/api/models";
import { foldCase } from "@/utils/fold-case";

import { IMAGE_MODELS, VIDEO_MODELS } from "../media-models";

/** The filters of the picker: a kind of model, or something that text models are good at. */
export type ModelFilter = "all" | "image" | "video" | "reasoning" | "coding" | "writing" | "speed";

const MAGIC_KEYWORDS = ["auto", "magic", "zephal magic"];

const normalize = (query: string) => foldCase(query.trim());

function matchesFilter(filter: ModelFilter, { filters = [] }: TextModel): boolean {
  if (filter === "image" || filter === "video") return false;
  return filter === "all" || filters.some((tag) => tag.toLowerCase() === filter);
}

/** The ids of the models that match the filter and whose name contains the query. */
export function findModels(textModels: readonly TextModel[], query: string, filter: ModelFilter): ReadonlySet<string> {
  const candidates = [
    ...textModels.filter((model) => matchesFilter(filter, model)),
    ...(filter === "all" || filter === "image" ? IMAGE_MODELS : []),
    ...(filter === "all" || filter === "video" ? VIDEO_MODELS : []),
  ];
  const wanted = normalize(query);
  return new Set(candidates.filter(({ label }) => foldCase(label).includes(wanted)).map(({ id }) => id));
}

/** Whether a search finds magic, by its English keywords or by its name in the user's language. */
export function findsMagic(query: string, filter: ModelFilter, name: string): boolean {
  const wanted = normalize(query);
  return filter === "all" && [...MAGIC_KEYWORDS, foldCase(name)].some((keyword) => keyword.includes(wanted));
}
