import type { QueryClient } from "@tanstack/react-query";

import { logger } from "@/utils/logger";

import { authErrorCode, SESSION_ENDED, withUserText } from "../auth/auth-errors";
import type { AuthUser } from "../auth/auth-service";
import { pendingChanges } from "../chat-changes";
import { isResponseLost, TimeoutError } from "../errors";
import { markAccountKept, markDeletionRequested, markSignOutRequested } from "./data-owner";
import { endSession, getGoogleSignInModule, type Session } from "./session";

/**
 * First waits for running changes, so that a deletion that the user has confirmed is sent. If it gets no response, this
 * throws a `TimeoutError` after the sign-out.
 */
export async function signOut(session: Session): Promise<void> {
  const { queryClient } = session;
  markSignOutRequested();
  if (queryClient.isMutating()) {
    session.setState({ kind: "booting" });
    await Promise.all([
      waitUntil(queryClient, () => !queryClient.isMutating(), CHANGES_LIMIT_MS),
      waitUntil(queryClient, () => !isDeletingChats(queryClient), DELETIONS_LIMIT_MS),
    ]);
  }
  const isUnanswered = isDeletingChats(queryClient);
  await endAllSessions(session);
  if (isUnanswered) throw new TimeoutError();
}

const CHANGES_LIMIT_MS = 5000;
/** Time for two requests on a slow line, which the deletion of a folder takes. */
const DELETIONS_LIMIT_MS = 30_000;

const isDeletingChats = (client: QueryClient) => pendingChanges(client).some(({ type }) => type === "delete");

function waitUntil(client: QueryClient, isDone: () => boolean, limit: number): Promise<void> {
  return new Promise((resolve) => {
    const stop = client.getMutationCache().subscribe(check);
    const timer = setTimeout(end, limit);
    check();
    function check() {
      if (isDone()) end();
    }
    function end() {
      stop();
      clearTimeout(timer);
      resolve();
    }
  });
}

async function endAllSessions(session: Session): Promise<void> {
  await endSession(session);
  if (session.services.google.isAvailable) await (await getGoogleSignInModule(session)).signOut();
}

export async function deleteAccount(session: Session): Promise<void> {
  const { account, auth } = session.services;
  const user = auth.currentUser();
  if (!user) return;
  // Throws if the session has expired, which `isAccountDeleted` couldn't tell from a deleted account.
  await withUserText(() => user.getIdToken(true));
  markDeletionRequested();
  let failure: unknown;
  try {
    await account.deleteData();
  } catch (reason) {
    // Perhaps only the response was lost.
    if (!(await isAccountDeleted(user))) failure = reason;
  }
  const current = auth.currentUser();
  // If another user has signed in meanwhile, the caller must not continue.
  if (current && current.uid !== user.uid) return new Promise(() => {});
  if (failure) {
    if (!isResponseLost(failure)) markAccountKept();
    throw failure;
  }
  markSignOutRequested();
  await endAllSessions(session).catch((reason) => logger.error(reason, "ERROR/AUTH/SIGN_OUT_FAILED"));
}

/** A deleted user gets no new token. */
async function isAccountDeleted(user: AuthUser): Promise<boolean> {
  try {
    await user.getIdToken(true);
    return false;
  } catch (failure) {
    return authErrorCode(failure) === SESSION_ENDED;
  }
}
