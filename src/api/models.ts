import { sendRequest } from "@/platform/device/send-request";
import { MODEL_CATALOG_URL } from "@/platform/settings";

import { withTimeLimit } from "./time-limit";

/** A text model that the user can choose. */
export type TextModel = {
  id: string;
  label: string;
  icon?: string;
  subtitle?: string;
  archived: boolean;
  default: boolean;
  paid: boolean;
  /** How expensive it is, from 1 to 3. */
  tokenBurn?: 1 | 2 | 3;
  filters?: string[];
  isNew: boolean;
  importance: number;
  queryCost?: number;
};

/** The models of the catalogue, the most important first. */
export async function fetchModels(): Promise<TextModel[]> {
  return withTimeLimit(async (signal) => {
    // React Native's `fetch` ignores `cache`, and would use an old copy.
    const response = await sendRequest(MODEL_CATALOG_URL, { headers: { "Cache-Control": "no-cache" }, signal });
    if (!response.ok) throw new Error("Unable to load models");
    return readModels(await response.json());
  });
}

/** Leaves out invalid entries and repeated models. */
export function readModels(catalogue: { textLLMs?: unknown } | null): TextModel[] {
  const entries: unknown = catalogue?.textLLMs;
  const models = new Map<string, TextModel>();
  for (const entry of Array.isArray(entries) ? entries : []) {
    const model = readModel(entry);
    if (model && !models.has(model.id)) models.set(model.id, model);
  }
  return [...models.values()].sort((one, other) => other.importance - one.importance);
}

function readModel(entry: Readonly<Record<string, unknown>> | null): TextModel | undefined {
  const id = textOf(entry?.id);
  const label = textOf(entry?.name);
  if (!entry || !id || !label) return undefined;
  const { tokenBurn, filters, importance, queryCost } = entry;
  return {
    id,
    label,
    icon: textOf(entry.icon),
    subtitle: textOf(entry.description),
    archived: entry.archived === true,
    default: entry.default === true,
    paid: entry.paid === true,
    tokenBurn: tokenBurn === 1 || tokenBurn === 2 || tokenBurn === 3 ? tokenBurn : undefined,
    filters: Array.isArray(filters) ? filters.filter((filter) => typeof filter === "string") : undefined,
    isNew: entry.new === true,
    importance: typeof importance === "number" ? importance : 0,
    queryCost: typeof queryCost === "number" ? queryCost : undefined,
  };
}

const textOf = (value: unknown) => (typeof value === "string" && value !== "" ? value : undefined);
