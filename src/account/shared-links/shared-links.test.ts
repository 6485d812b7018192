import { formatSharedDate } from "./shared-links";

test.each([
  [0, "Jan 1, 1970"],
  ["1970-01-01T12:00:00Z", "Jan 1, 1970"],
  ["soon", ""],
  [undefined, ""],
])("the date %p reads %p", (date, text) => expect(formatSharedDate(date)).toBe(text));
