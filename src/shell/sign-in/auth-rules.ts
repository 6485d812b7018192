import { EMAIL_PATTERN, NAME_MAX_LENGTH } from "@/account/account-rules";
import type { TextKey } from "@/i18n";

export type AuthMode = "signIn" | "signUp" | "reset";
export type AuthValues = { name: string; email: string; password: string };
export type AuthField = keyof AuthValues;

const PASSWORD_MAX_LENGTH = 56;

const FIELDS: Record<AuthMode, readonly AuthField[]> = {
  signIn: ["email", "password"],
  signUp: ["name", "email", "password"],
  reset: ["email"],
};

/** The errors of the fields that the mode shows. A valid field has no entry. */
export function authProblems(mode: AuthMode, values: AuthValues): Partial<Record<AuthField, TextKey>> {
  const problems = { name: nameProblem(values), email: emailProblem(values), password: passwordProblem(mode, values) };
  return Object.fromEntries(FIELDS[mode].flatMap((field) => (problems[field] ? [[field, problems[field]]] : [])));
}

function nameProblem({ name }: AuthValues): TextKey | undefined {
  const { length } = name.trim();
  if (length < 2) return "auth.nameTooShort";
  return length > NAME_MAX_LENGTH ? "auth.nameTooLong" : undefined;
}

const emailProblem = ({ email }: AuthValues): TextKey | undefined =>
  EMAIL_PATTERN.test(email.trim()) ? undefined : "auth.invalidEmail";

/** The rules for new passwords don't apply when signing in: an older password may break them. */
function passwordProblem(mode: AuthMode, { password }: AuthValues): TextKey | undefined {
  if (mode === "signIn") return password === "" ? "auth.enterPassword" : undefined;
  if (password.length < 8) return "auth.passwordTooShort";
  return password.length > PASSWORD_MAX_LENGTH ? "auth.passwordTooLong" : undefined;
}
