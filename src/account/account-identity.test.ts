/*
 * Checks the initials of names, an email address, an emoji of several code points and blanks.
 */
import { initialsOf } from "./account-identity";

// Keeps the real session module from loading; `initialsOf` doesn't use it.
jest.mock("@/api/session", () => ({}));

test.each([
  ["jean claude van damme", "JC"],
  ["  Ann Lee", "AL"],
  ["ann@lee.test", "A"],
  ["👨‍👩‍👧 Ann", "👨‍👩‍👧A"],
  ["   ", ""],
])("the initials of %p are %p", (name, initials) => expect(initialsOf(name)).toBe(initials));
