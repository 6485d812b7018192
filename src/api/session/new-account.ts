import * as v from "valibot";

import { deviceStore, untilSignOut } from "@/utils/stores";

import { authErrorCode } from "./auth-errors";
import type { AuthService, AuthUser } from "./auth-service";

type NewAccount = { email: string | null; name: string | null };

/** Whom the last sign-up is for, until its user is in. It may be cut short anywhere before. */
const useNewAccount = deviceStore<NewAccount>()(() => ({ email: null as string | null, name: null as string | null }), {
  name: "new-account",
  kept: { email: v.nullable(v.string()), name: v.nullable(v.string()) },
});

const markUnfinished = (email: string | null, name: string | null = null) =>
  useNewAccount.setState({ email: email && email.toLowerCase(), name });

export const isUnfinished = (email: string | null): boolean =>
  email !== null && useNewAccount.getState().email === email.toLowerCase();

export function markFinished({ email }: AuthUser): void {
  if (isUnfinished(email)) markUnfinished(null);
}

/** Makes the sign-in service's account of a sign-up, or takes the one that an earlier try had got to. */
export async function beginAccount(
  auth: AuthService,
  name: string,
  email: string,
  password: string,
): Promise<AuthUser> {
  const isAgain = isUnfinished(email);
  markUnfinished(email, name);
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

export async function nameUser(auth: AuthService, user: AuthUser, name: string): Promise<void> {
  await auth.setDisplayName(user, name);
  // The token at hand doesn't tell the server of the name.
  await user.getIdToken(true);
}

/** Gives a user the name of a sign-up that was cut short before it was stored. */
export async function completeName(auth: AuthService, user: AuthUser): Promise<void> {
  const { name } = useNewAccount.getState();
  if (name !== null && isUnfinished(user.email) && !user.displayName) await nameUser(auth, user, name);
}

/** Has the server make its account of the user. */
export async function setUpAccount(initialize: (user: AuthUser) => Promise<void>, user: AuthUser): Promise<void> {
  markUnfinished(user.email);
  await untilSignOut(initialize(user));
}
