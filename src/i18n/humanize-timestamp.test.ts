/*
 * Checks where one unit gives way to the next: the unrounded age picks the unit, so 59.67 minutes
 * read "60m ago" and not "1h ago".
 */
import { t } from "@/i18n";

import { humanizeTimestamp } from "./humanize-timestamp";

const MINUTE = 60_000;

// The age is subtracted from a fixed now, so -5000 is a time in the future.
test.each([
  ["the future", -5000, "just now"],
  ["59 seconds", 59_999, "just now"],
  ["59 minutes and 40 seconds", 59.67 * MINUTE, "60m ago"],
  ["23 and a half hours", 23.5 * 60 * MINUTE, "24h ago"],
  ["an unreadable time", NaN, ""],
  ["36 hours", 36 * 60 * MINUTE, "2d ago"],
])("%s", (_name, age, text) => expect(humanizeTimestamp(1_000_000_000 - age, t, 1_000_000_000)).toBe(text));
