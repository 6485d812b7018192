/*
 * Checks which fields of the sign-in forms are reported as wrong, and with which text key. Each
 * row changes a valid set of values in one or two fields, so a reported problem can come only from
 * those.
 */
import { authProblems, type AuthMode, type AuthValues } from "./auth-rules";

const fine: AuthValues = { name: "Ann Lee", email: "ann@lee.test", password: "long enough" };

// The password rows sit just outside the limits: "7 chars" has 7 characters where 8 are needed,
// and 57 is one more than the 56 allowed. In "ann.l@lee" the dot before the at-sign doesn't count.
test.each<{ name: string; mode: AuthMode; values: Partial<AuthValues>; problems: object }>([
  { name: "nothing wrong", mode: "signUp", values: {}, problems: {} },
  { name: "blanks around an address", mode: "signIn", values: { email: " a@b.c " }, problems: {} },
  {
    name: "no dot after the at-sign",
    mode: "reset",
    values: { email: "ann.l@lee" },
    problems: { email: "auth.invalidEmail" },
  },
  {
    name: "a blank within",
    mode: "reset",
    values: { email: "ann lee@lee.test" },
    problems: { email: "auth.invalidEmail" },
  },
  {
    name: "one letter between blanks",
    mode: "signUp",
    values: { name: "  A  " },
    problems: { name: "auth.nameTooShort" },
  },
  {
    name: "a short new password",
    mode: "signUp",
    values: { password: "7 chars" },
    problems: { password: "auth.passwordTooShort" },
  },
  {
    name: "a new password of 57",
    mode: "signUp",
    values: { password: "x".repeat(57) },
    problems: { password: "auth.passwordTooLong" },
  },
  { name: "any existing password", mode: "signIn", values: { password: " " }, problems: {} },
  { name: "hidden fields", mode: "reset", values: { name: "", password: "" }, problems: {} },
])("$name", ({ mode, values, problems }) => {
  expect(authProblems(mode, { ...fine, ...values })).toEqual(problems);
});
