import { useMutationState, useQuery, type MutationFilters, type QueryClient } from "@tanstack/react-query";

import { QO } from "./queries";
import type { ResponseLanguage, UserSettings } from "./records";

/** The languages to choose from for answers. */
export const LLM_LANGUAGES: readonly ResponseLanguage[] = [
  "AUTO",
  "ARABIC",
  "BULGARIAN",
  "CHINESE_SIMPLIFIED",
  "CHINESE_TRADITIONAL",
  "CZECH",
  "DANISH",
  "DUTCH",
  "ENGLISH",
  "FILIPINO",
  "FRENCH",
  "GERMAN",
  "HINDI",
  "HUNGARIAN",
  "INDONESIAN",
  "ITALIAN",
  "JAPANESE",
  "KOREAN",
  "NORWEGIAN",
  "POLISH",
  "PORTUGUESE",
  "ROMANIAN",
  "RUSSIAN",
  "SPANISH",
  "THAI",
  "TURKISH",
  "UKRAINIAN",
  "VIETNAMESE",
];

const isRecord = (value: unknown) => typeof value === "object" && value !== null && !Array.isArray(value);

/** Merges a change into the settings as the server does: one level deep. */
export function mergeSettings(current: UserSettings, change: UserSettings): UserSettings {
  const merged: Record<string, unknown> = { ...current };
  for (const [key, value] of Object.entries(change)) {
    merged[key] = isRecord(value) && isRecord(merged[key]) ? Object.assign({}, merged[key], value) : value;
  }
  return merged;
}

export type SettingsChange = {
  body: UserSettings;
  /** Doesn't show the change before the server has accepted it. */
  isHidden?: boolean;
};

const pending: MutationFilters = { status: "pending", predicate: ({ meta }) => meta?.isOfSettings === true };

/** What a mutation changes for now. */
function changeIn({ state }: { state: { variables?: unknown } }): UserSettings {
  const { body, isHidden } = state.variables as SettingsChange;
  return isHidden ? {} : body;
}

/** The user's settings, with the changes that the server hasn't accepted yet. */
export function useUserSettings() {
  const changes = useMutationState({ filters: pending, select: changeIn });
  return useQuery({ ...QO.UserSettings, select: ({ data }) => changes.reduce(mergeSettings, data) });
}

/** The same for code outside views. Undefined until they have been loaded. */
export function currentSettings(client: QueryClient): UserSettings | undefined {
  const loaded = client.getQueryData(QO.UserSettings.queryKey)?.data;
  return loaded && client.getMutationCache().findAll(pending).map(changeIn).reduce(mergeSettings, loaded);
}
