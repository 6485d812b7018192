import type { Translate } from "./i18n";

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** A short text for how long ago something was, such as "5m ago". Empty for an invalid time. */
export function humanizeTimestamp(timestamp: number, t: Translate, now: number): string {
  const age = now - timestamp;
  if (Number.isNaN(age)) return "";
  if (age < MINUTE) return t("chat.assistant.justNow");
  if (age < HOUR) return t("chat.assistant.minutesAgo", { count: Math.round(age / MINUTE) });
  if (age < DAY) return t("chat.assistant.hoursAgo", { count: Math.round(age / HOUR) });
  return t("chat.assistant.daysAgo", { count: Math.round(age / DAY) });
}
