import { formatSharedDate } from "./shared-links";

test.each([
  [0, "Jan 1, 1970"],
  ["soon", ""],
])("the date %p reads %p", (date, text) => expect(formatSharedDate(date)).toBe(text));
