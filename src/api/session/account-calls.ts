/*
 * Connects the session to the server's side of an account: creating it, deleting its data and
 * asking for its status. `accountCalls` bundles the three, so that a session can be given others
 * instead.
 */
import { sendRequest } from "@/platform/device/send-request";
import { CLOUD_FUNCTION_BASE_URL } from "@/platform/settings";

import type { AuthUser } from "../auth/auth-service";
import { ServiceError } from "../errors";
import { deleteV1UserAccount } from "../operations";
import { QO } from "../queries";
import { getAppCheckHeaders, LONG_REQUEST } from "../send-as-user";
import { withTimeLimit } from "../time-limit";
import type { AccountCalls } from "./session";

/** Creates the server's account for a new user of the sign-in service. */
export async function initializeFirebaseUser(user: AuthUser): Promise<void> {
  // Never log this address: it contains the token.
  const query = new URLSearchParams({ firebaseToken: await user.getIdToken(), user: "1" });
  // This does not reject when no token can be had: the headers are empty then, and the request is
  // still sent.
  const headers = await getAppCheckHeaders();
  const { ok, status } = await withTimeLimit((signal) =>
    sendRequest(`${CLOUD_FUNCTION_BASE_URL}/initFirebaseUser?${query}`, { headers, signal, cache: "no-store" }),
  );
  // An answer outside 200 to 299 does not reject by itself. A 503, say, becomes an error that
  // carries 503 in its text and its status.
  if (!ok) throw new ServiceError(`Unable to create your Zephal account (${status}).`, status);
}

/**
 * `throwOnError` turns a refusal into a rejection, so that `deleteAccount` stops before it signs
 * the user out.
 */
export async function deleteUserData(): Promise<void> {
  await deleteV1UserAccount({ ...LONG_REQUEST, throwOnError: true });
}

export const accountCalls: AccountCalls = {
  initialize: initializeFirebaseUser,
  deleteData: deleteUserData,
  statusQuery: () => QO.UserStatus,
};
