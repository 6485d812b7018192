import { isCancelledError, type FetchQueryOptions, type QueryClient } from "@tanstack/react-query";

import { t } from "@/i18n";
import { clearCachedData } from "@/platform/device/clear-cached-data";
import type { GoogleSignIn } from "@/platform/kits/google-sign-in";
import { analytics } from "@/utils/analytics";
import { logger, setCrashKey, setLoggerUser } from "@/utils/logger";
import { forgetStoredQueries } from "@/utils/stored-queries";
import { resetAccountStores, untilSignOut } from "@/utils/stores";

import { messageFor } from "../auth/auth-errors";
import type { AuthService, AuthUser } from "../auth/auth-service";
import { hasStatus, SessionExpiredError, TimeoutError, UserFacingError } from "../errors";
import type { UserStatus } from "../records";
import { withTimeLimit } from "../time-limit";
import { forgetFailedDeletion, markSignOutRequested, sessionExpiredAt, useDataOwner } from "./data-owner";
import { isSignUpUnfinished, finishSignUp, createServerAccount } from "./sign-up";

/** The state of the sign-in, from which the app chooses its first screen. Each change creates a new object. */
export type AuthState =
  | { kind: "booting" }
  /** `isExpired`: the user hasn't signed out, but their session has ended. Their unsent data are kept. */
  | { kind: "signedOut"; isExpired?: true }
  | { kind: "authenticating" }
  /** `emailSent` is only true right after a sign-up, which sends the verification mail. */
  | { kind: "verifying"; user: AuthUser; emailSent: boolean }
  | { kind: "hydrating"; user: AuthUser }
  /** `status` is from the time of the sign-in; the query cache has the current one. */
  | { kind: "authenticated"; user: AuthUser; status: UserStatus }
  | { kind: "error"; message: string };

/** Only accounts with a password have to verify their address. Google has verified those of its accounts. */
export function needsEmailVerification(user: AuthUser): boolean {
  return !user.emailVerified && user.providerData.some(({ providerId }) => providerId === "password");
}

/** The whole response, as in the query cache. */
type StatusResponse = { data: UserStatus };

/** The session's requests to the server. */
export type AccountCalls = {
  initialize: (user: AuthUser) => Promise<void>;
  deleteData: () => Promise<void>;
  statusQuery: () => FetchQueryOptions<StatusResponse, Error, StatusResponse, any>;
};

/** Everything outside the app that a session uses. Tests replace it. */
export type SessionServices = {
  auth: AuthService;
  google: { isAvailable: boolean; load: () => Promise<GoogleSignIn> };
  account: AccountCalls;
};

export type Session = {
  readonly services: SessionServices;
  getState: () => AuthState;
  setState: (state: AuthState) => void;
  onStateChange: (listener: (state: AuthState) => void) => () => void;
  /** The app's query cache, empty until `bindAuth` has set it. */
  queryClient: QueryClient;
  /** Identifies the latest attempt to sign in. Earlier ones have no effect any more. */
  attempt?: object;
  /** The id of a new user to whom a verification mail was just sent. */
  mailedUser?: string;
  googleSignIn?: Promise<GoogleSignIn>;
};

/** Loads Google Sign-In when it is first needed. If that fails, it fails again until the app is restarted. */
export async function getGoogleSignInModule(session: Session): Promise<GoogleSignIn> {
  const { google } = session.services;
  if (!google.isAvailable) throw new UserFacingError(t("auth.errors.googleSignInUnavailable"));
  return (session.googleSignIn ??= google.load());
}

/** Empties the query cache and removes its stored copy. */
export function clearQueryCache({ queryClient }: Session): void {
  queryClient.clear();
  forgetStoredQueries();
}

/** Removes the account's data from the app; unsent data only if the user has ended the session. */
export function becomeSignedOut(session: Session): void {
  if (session.getState().kind === "authenticated") forgetFailedDeletion();
  const { uid, signOut } = useDataOwner.getState();
  const expiredAt = sessionExpiredAt();
  const isExpired = expiredAt !== undefined;
  analytics.reset();
  clearQueryCache(session);
  // Before the owner is forgotten: if the app ends here, its next start clears them.
  if (uid !== null && typeof signOut !== "number") clearCachedData();
  resetAccountStores({ keepsUnsent: isExpired });
  if (isExpired) useDataOwner.setState({ signOut: expiredAt });
  session.setState(isExpired ? { kind: "signedOut", isExpired } : { kind: "signedOut" });
}

/**
 * Starts the session: from now on its state follows the user that the SDK reports. Returns a function that stops this.
 */
export function bindAuth(session: Session, queryClient: QueryClient): () => void {
  session.queryClient = queryClient;
  const stopWatching = session.onStateChange(({ kind }) => setCrashKey("auth_state", kind));
  session.setState({ kind: "booting" });
  let isFirstReport = true;

  const stopListening = session.services.auth.onUserChange((user) => {
    setLoggerUser(user?.uid);
    const isStoredUser = isFirstReport;
    isFirstReport = false;
    if (!user) return becomeSignedOut(session);

    const { uid: owner, signOut } = useDataOwner.getState();
    if (owner === user.uid && signOut === "requested") return void endSession(session);
    if (owner !== null && owner !== user.uid) {
      markSignOutRequested();
      becomeSignedOut(session);
    }
    useDataOwner.setState({ uid: user.uid, signOut: null });
    void hydrate(session, user);
    if (isStoredUser) void reloadUser(session);
  });

  return () => {
    stopListening();
    stopWatching();
  };
}

/**
 * Loads the user's current data in the background: another device may have changed them. If the account was deleted or
 * disabled, the SDK signs the user out; any other error is ignored.
 */
export async function reloadUser(session: Session): Promise<void> {
  try {
    if (session.getState().kind === "verifying") return void (await checkEmailVerified(session));
    await session.services.auth.reload();
  } catch {
    return;
  }
  const state = session.getState();
  if (state.kind === "authenticated") session.setState({ ...state });
}

/** Whether the user has opened the link in the verification mail. If so, continues with the sign-in. */
export async function checkEmailVerified(session: Session): Promise<boolean> {
  const { auth } = session.services;
  if (!auth.currentUser()) return false;
  await untilSignOut(auth.reload());
  const user = auth.currentUser();
  if (!user?.emailVerified) return false;
  // The current token still says that the address isn't verified.
  await untilSignOut(user.getIdToken(true));
  await hydrate(session, user);
  return true;
}

/** Loads what the app needs of a signed-in user, and changes the state accordingly. Never rejects. */
export async function hydrate(session: Session, user: AuthUser): Promise<void> {
  if (needsEmailVerification(user)) {
    session.setState({ kind: "verifying", user, emailSent: session.mailedUser === user.uid });
    session.mailedUser = undefined;
    return;
  }

  const { queryClient } = session;
  const query = session.services.account.statusQuery();
  const { deletion } = useDataOwner.getState();
  const cached = queryClient.getQueryData<StatusResponse>(query.queryKey);
  // After an interrupted deletion only the server can say whether the account still exists.
  if (cached && deletion === null) {
    authenticate(session, user, cached.data);
    void queryClient.prefetchQuery(query);
    return;
  }

  const hydrating: AuthState = { kind: "hydrating", user };
  session.setState(hydrating);
  try {
    const status = await loadStatus(session, user);
    forgetFailedDeletion();
    if (isCurrent(session, user)) authenticate(session, user, status);
    else stopHydrating(session, hydrating);
  } catch (failure) {
    // The cache was cleared by a sign-out, which sets the state itself.
    if (isCancelledError(failure)) return;
    if (!isCurrent(session, user)) return stopHydrating(session, hydrating);
    if (failure instanceof SessionExpiredError) return endSession(session);
    logger.error(failure, "ERROR/AUTH/HYDRATION_FAILED");
    session.setState({ kind: "error", message: messageFor(failure) });
  }
}

/** After an interrupted sign-up, here or on another device, the server has no account yet, so it is created first. */
async function loadStatus(session: Session, user: AuthUser): Promise<UserStatus> {
  const { account } = session.services;
  if (isSignUpUnfinished(user.email)) {
    // The account may exist all the same: its user may have tapped "Sign up" by mistake. The status tells.
    await createServerAccount(account.initialize, user).catch((failure) =>
      logger.error(failure, "ERROR/AUTH/ACCOUNT_SETUP_FAILED"),
    );
  }
  try {
    return await fetchStatus(session);
  } catch (failure) {
    if (!hasStatus(failure, 403)) throw failure;
    await createServerAccount(account.initialize, user);
    return fetchStatus(session);
  }
}

/** Has the time limit of one request in all, retries included, because the user can't do anything before it ends. */
async function fetchStatus({ services, queryClient }: Session): Promise<UserStatus> {
  const query = services.account.statusQuery();
  try {
    // "always" also sends the request when the device seems to be offline, which may be wrong.
    return (await withTimeLimit(() => queryClient.fetchQuery({ ...query, networkMode: "always" }))).data;
  } catch (failure) {
    // Otherwise the next attempt would wait for the same request.
    if (failure instanceof TimeoutError) await queryClient.cancelQueries({ queryKey: query.queryKey, exact: true });
    throw failure;
  }
}

/** Signs the user out. Never rejects. */
export async function endSession(session: Session): Promise<void> {
  clearQueryCache(session);
  await session.services.auth.signOut().catch((failure) => logger.error(failure, "ERROR/AUTH/SIGN_OUT_FAILED"));
  // The SDK reports nothing if it had no user any more, as after an expired session.
  const state = session.getState();
  if (state.kind !== "signedOut" || state.isExpired) becomeSignedOut(session);
}

function authenticate(session: Session, user: AuthUser, status: UserStatus): void {
  finishSignUp(user);
  session.setState({ kind: "authenticated", user, status });
  analytics.identify({ id: user.uid, email: user.email, name: user.displayName });
}

function isCurrent({ services }: Session, user: AuthUser): boolean {
  return services.auth.currentUser()?.uid === user.uid;
}

/**
 * The user has signed out while the status was loading. If no one else has signed in, the state is still "hydrating",
 * and the SDK may not report the sign-out any more.
 */
function stopHydrating(session: Session, hydrating: AuthState): void {
  if (!session.services.auth.currentUser() && session.getState() === hydrating) becomeSignedOut(session);
}
