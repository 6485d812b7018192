import * as v from "valibot";

import { deviceStore, untilSignOut } from "@/utils/stores";

import { authErrorCode } from "../auth/auth-errors";
import type { AuthService, AuthUser } from "../auth/auth-service";

type UnfinishedSignUp = { email: string | null; name: string | null };

/** The user of a sign-up, until they are signed in. If it is interrupted, the next attempt completes it. */
const useUnfinishedSignUp = deviceStore<UnfinishedSignUp>()(() => ({ email: null, name: null }), {
  name: "new-account",
  kept: { email: v.nullable(v.string()), name: v.nullable(v.string()) },
});

const storeSignUp = (email: string | null, name: string | null = null) =>
  useUnfinishedSignUp.setState({ email: email && email.toLowerCase(), name });

export const isSignUpUnfinished = (email: string | null): boolean =>
  email !== null && useUnfinishedSignUp.getState().email === email.toLowerCase();

export function finishSignUp({ email }: AuthUser): void {
  if (isSignUpUnfinished(email)) storeSignUp(null);
}

/** Creates the account at the sign-in service, or signs in to the one that an interrupted sign-up has created. */
export async function createOrResumeAccount(
  auth: AuthService,
  name: string,
  email: string,
  password: string,
): Promise<AuthUser> {
  const isRetry = isSignUpUnfinished(email);
  storeSignUp(email, name);
  try {
    return await auth.createAccount(email, password);
  } catch (failure) {
    if (authErrorCode(failure) !== "auth/email-already-in-use") throw failure;
    const user = isRetry && (await auth.checkPassword(email, password).catch(() => undefined));
    if (user) return user;
    if (!isRetry) storeSignUp(null);
    throw failure;
  }
}

export async function setUserName(auth: AuthService, user: AuthUser, name: string): Promise<void> {
  await auth.setDisplayName(user, name);
  // The server reads the name from the token, and the current token doesn't contain it.
  await user.getIdToken(true);
}

/** Sets the name from an interrupted sign-up if the user has none yet. */
export async function restoreName(auth: AuthService, user: AuthUser): Promise<void> {
  const { name } = useUnfinishedSignUp.getState();
  if (name !== null && isSignUpUnfinished(user.email) && !user.displayName) await setUserName(auth, user, name);
}

/** Creates the server's account for a user of the sign-in service. */
export async function createServerAccount(
  initialize: (user: AuthUser) => Promise<void>,
  user: AuthUser,
): Promise<void> {
  storeSignUp(user.email);
  await untilSignOut(initialize(user));
}
