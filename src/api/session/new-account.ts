import * as v from "valibot";

import { deviceStore, untilSignOut } from "@/utils/stores";

import { authErrorCode } from "./auth-errors";
import type { AuthService, AuthUser } from "./auth-service";

/** The address of the last sign-up until its user is in. It may be cut short anywhere before. */
const useNewAccount = deviceStore<{ email: string | null }>()(() => ({ email: null as string | null }), {
  name: "new-account",
  kept: { email: v.nullable(v.string()) },
});

const markUnfinished = (email: string | null) => useNewAccount.setState({ email: email && email.toLowerCase() });

export const isUnfinished = (email: string | null): boolean =>
  email !== null && useNewAccount.getState().email === email.toLowerCase();

export function markFinished({ email }: AuthUser): void {
  if (isUnfinished(email)) markUnfinished(null);
}

/** Makes the sign-in service's account of a sign-up, or takes the one that an earlier try had got to. */
export async function beginAccount(auth: AuthService, email: string, password: string): Promise<AuthUser> {
  const isAgain = isUnfinished(email);
  markUnfinished(email);
  try {
    return await auth.createAccount(email, password);
  } catch (failure) {
    if (authErrorCode(failure) !== "auth/email-already-in-use") throw failure;
    const user = isAgain && (await auth.checkPassword(email, password).catch(() => undefined));
    if (user) return user;
    if (!isAgain) markUnfinished(null);
    throw failure;
  }
}

/** Has the backend make its account of the user. */
export async function setUpAccount(initialize: (user: AuthUser) => Promise<void>, user: AuthUser): Promise<void> {
  markUnfinished(user.email);
  await untilSignOut(initialize(user));
}
