import type { QueryClient } from "@tanstack/react-query";

import { logger } from "@/utils/logger";

import { authErrorCode, SESSION_ENDED, withUserText } from "./auth-errors";
import type { AuthUser } from "./auth-service";
import { becomeSignedOut, clearQueryCache, wantSignOut, getGoogleSignInModule, type Session } from "./session";

/** Lets what the user has confirmed go out first: a deletion may still wait for its turn. */
export async function signOut(session: Session): Promise<void> {
  const { queryClient } = session;
  const state = session.getState();
  if (queryClient.isMutating()) {
    session.setState({ kind: "booting" });
    await lastChanges(queryClient);
  }
  try {
    await leave(session);
  } catch (failure) {
    if (session.getState().kind === "booting") session.setState(state);
    throw failure;
  }
}

const LAST_CHANGES_MS = 5000;

function lastChanges(queryClient: QueryClient): Promise<void> {
  return new Promise((resolve) => {
    const stop = queryClient.getMutationCache().subscribe(() => {
      if (!queryClient.isMutating()) end();
    });
    const timer = setTimeout(end, LAST_CHANGES_MS);
    function end() {
      stop();
      clearTimeout(timer);
      resolve();
    }
  });
}

async function leave(session: Session): Promise<void> {
  const { auth, google } = session.services;
  wantSignOut();
  clearQueryCache(session);
  await auth.signOut();
  // There is nothing to report when the session has ended by itself before.
  const state = session.getState();
  if (state.kind === "signedOut" && state.isExpired) becomeSignedOut(session);
  if (google.isAvailable) await (await getGoogleSignInModule(session)).signOut();
}

export async function deleteAccount(session: Session): Promise<void> {
  const { account, auth } = session.services;
  const user = auth.currentUser();
  if (!user) return;
  // Proves that the session is alive: one that had ended before would look like a deleted account below.
  await withUserText(() => user.getIdToken(true));
  let failure: unknown;
  try {
    await account.deleteData();
  } catch (reason) {
    // Perhaps only the response got lost.
    if (!(await isGone(user))) failure = reason;
  }
  const present = auth.currentUser();
  // Whoever has come since then has nothing to do with it.
  if (present && present.uid !== user.uid) return new Promise(() => {});
  if (failure) throw failure;
  // The account is gone, whatever becomes of the sign-out.
  await leave(session).catch((reason) => logger.error(reason, "ERROR/AUTH/SIGN_OUT_FAILED"));
  if (session.getState().kind === "authenticated") becomeSignedOut(session);
}

/** The sign-in service gives a deleted user no new token. */
async function isGone(user: AuthUser): Promise<boolean> {
  try {
    await user.getIdToken(true);
    return false;
  } catch (failure) {
    return authErrorCode(failure) === SESSION_ENDED;
  }
}
