import type { FetchQueryOptions, QueryClient } from "@tanstack/react-query";

import type { GoogleSignIn } from "@/platform/google-sign-in";
import { analytics } from "@/utils/analytics";
import { logger } from "@/utils/logger";
import { resetAccountStores } from "@/utils/persisted";
import { queryPersister } from "@/utils/storage";

import type { UserStatus } from "../records";
import type { AuthService, AuthUser } from "./auth-service";
import type { AuthState } from "./auth-state";

/** The whole answer, as the server-state cache keeps it. */
type StatusAnswer = { data: UserStatus };

/** What the backend does with accounts. */
export interface AccountCalls {
  initialize: (user: AuthUser) => Promise<void>;
  deleteData: () => Promise<void>;
  statusQuery: () => FetchQueryOptions<StatusAnswer, Error, StatusAnswer, any>;
  /** For a session without a server-state cache. */
  getStatus: () => Promise<UserStatus>;
}

/** All that a session asks of the world outside the app. */
export interface SessionServices {
  auth: AuthService;
  google: { isAvailable: boolean; load: () => Promise<GoogleSignIn> };
  account: AccountCalls;
}

export interface Session {
  readonly services: SessionServices;
  getState: () => AuthState;
  setState: (state: AuthState) => void;
  onStateChange: (listener: (state: AuthState) => void) => () => void;
  /** The server-state cache that the session was bound to last. */
  queryClient?: QueryClient;
  /**
   * Up while a Google sign-in or a sign-up runs. These move the state themselves: the sign-in service reports the
   * user before the backend has an account of it.
   */
  isInteractive: boolean;
  googleSignIn?: Promise<GoogleSignIn>;
}

/** Empties the cache and removes its stored copy. */
export function clearQueryCache(queryClient: QueryClient | undefined): void {
  queryClient?.clear();
  void queryPersister.removeClient();
}

/** Signs out after something else has failed already: one more failure is noted, not raised. */
export async function signOutOfService({ services }: Session): Promise<void> {
  if (!services.auth.currentUser()) return;
  await services.auth.signOut().catch((failure) => logger.error(failure, "ERROR/AUTH/SIGN_OUT_FAILED"));
}

/** Leaves nothing of the account in the app. */
export function becomeSignedOut(session: Session, queryClient: QueryClient | undefined): void {
  analytics.reset();
  clearQueryCache(queryClient);
  resetAccountStores();
  session.setState({ kind: "signedOut" });
}
