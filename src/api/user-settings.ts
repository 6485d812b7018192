import { postV2UserSettings } from "./operations";
import type { ResponseLanguage, UserSettings } from "./records";

/** The languages that answers can be given in. */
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

/** Lays a change over the settings as the service does: one level deep. */
export function mergeSettings(current: UserSettings, change: UserSettings): UserSettings {
  const merged: Record<string, unknown> = { ...current };
  for (const [key, value] of Object.entries(change)) {
    merged[key] = isRecord(value) && isRecord(merged[key]) ? Object.assign({}, merged[key], value) : value;
  }
  return merged;
}

/** Turns magic, the service's own choice of models, on or off. The caller refreshes the cached settings. */
export async function setZephalMagic(isEnabled: boolean): Promise<void> {
  await postV2UserSettings({ body: { zephalMagic: { isEnabled } }, throwOnError: true });
}
