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
