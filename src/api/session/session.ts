import { isCancelledError, type FetchQueryOptions, type QueryClient } from "@tanstack/react-query";
import * as v from "valibot";

import { t } from "@/i18n";
import { clearCachedData } from "@/platform/device/clear-cached-data";
import type { GoogleSignIn } from "@/platform/kits/google-sign-in";
import { analytics } from "@/utils/analytics";
import { logger, setCrashKey, setLoggerUser } from "@/utils/logger";
import { forgetStoredQueries } from "@/utils/stored-queries";
import { accountStore, resetAccountStores, untilSignOut } from "@/utils/stores";

import { ServiceError, SessionExpiredError, TimeoutError, UserFacingError } from "../errors";
import type { UserStatus } from "../records";
import { withTimeLimit } from "../time-limit";
import { messageFor } from "./auth-errors";
import type { AuthService, AuthUser } from "./auth-service";
import { isUnfinished, markFinished, setUpAccount } from "./new-account";

/** How far the app has got with whoever is signed in. A change always makes a new value. */
export type AuthState =
  | { kind: "booting" }
  /** `isExpired`: the session has ended by itself, and what its user hadn't sent waits for them. */
  | { kind: "signedOut"; isExpired?: true }
  | { kind: "authenticating" }
  /** `emailSent` is true only right after the sign-up that sent the verification mail. */
  | { kind: "verifying"; user: AuthUser; emailSent: boolean }
  | { kind: "hydrating"; user: AuthUser }
  /** `status` is the one of the sign-in; the server-state cache holds the current one. */
  | { kind: "authenticated"; user: AuthUser; status: UserStatus }
  | { kind: "error"; message: string };

/** Only a password account proves its address by mail; Google has proved its own. */
export function needsEmailVerification(user: AuthUser): boolean {
  return !user.emailVerified && user.providerData.some(({ providerId }) => providerId === "password");
}

/** The whole response, as the server-state cache keeps it. */
type StatusResponse = { data: UserStatus };

/** What the server does with accounts. */
export type AccountCalls = {
  initialize: (user: AuthUser) => Promise<void>;
  deleteData: () => Promise<void>;
  statusQuery: () => FetchQueryOptions<StatusResponse, Error, StatusResponse, any>;
};

/** All that a session asks of the world outside the app. */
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
  /** The newest attempt to sign in. Earlier ones have no effect any more. */
  attempt?: object;
  /** The new user whose address a verification mail has just gone to. */
  mailedUser?: string;
  googleSignIn?: Promise<GoogleSignIn>;
};

/** Google Sign-In, loaded when it is first needed. A load that failed stays failed until the app starts again. */
export async function getGoogleSignInModule(session: Session): Promise<GoogleSignIn> {
  const { google } = session.services;
  if (!google.isAvailable) throw new UserFacingError(t("auth.errors.googleSignInUnavailable"));
  return (session.googleSignIn ??= google.load());
}

/** Empties the cache and removes its stored copy. */
export function clearQueryCache({ queryClient }: Session): void {
  queryClient.clear();
  forgetStoredQueries();
}

const UNSENT_KEPT_MS = 7 * 24 * 60 * 60 * 1000;

type DataOwner = {
  uid: string | null;
  /** The owner's sign-out: about to happen by their own wish, or when it happened by itself. None while signed in. */
  signOut: "wanted" | number | null;
};
const NOBODY: DataOwner = { uid: null, signOut: null };

/** Whose data the app holds. It is stored beside them, so a change is noticed however it came about. */
const useDataOwner = accountStore<DataOwner>()(() => NOBODY, {
  name: "owner",
  isUnsent: true,
  kept: { uid: v.nullable(v.string()), signOut: v.nullable(v.union([v.literal("wanted"), v.number()])) },
});

/** The next sign-out leaves nothing. */
export const wantSignOut = (): void => useDataOwner.setState({ signOut: "wanted" });

/**
 * Leaves nothing of the account in the app, except after a session that ended by itself: its password was changed
 * elsewhere, for instance. What its user hadn't sent stays for a week then.
 */
export function becomeSignedOut(session: Session): void {
  const { uid, signOut } = useDataOwner.getState();
  const endedAt = signOut ?? Date.now();
  const isExpired = uid !== null && endedAt !== "wanted" && Math.abs(Date.now() - endedAt) < UNSENT_KEPT_MS;
  analytics.reset();
  clearQueryCache(session);
  resetAccountStores({ keepsUnsent: isExpired });
  if (isExpired) useDataOwner.setState({ signOut: endedAt });
  if (uid !== null && typeof signOut !== "number") clearCachedData();
  session.setState(isExpired ? { kind: "signedOut", isExpired } : { kind: "signedOut" });
}

/** Lets the session follow the sign-in service's reports. Returns the way to stop. */
export function bindAuth(session: Session, queryClient: QueryClient): () => void {
  session.queryClient = queryClient;
  const stopWatching = session.onStateChange(({ kind }) => setCrashKey("auth_state", kind));
  session.setState({ kind: "booting" });
  let isFirstReport = true;

  const stopListening = session.services.auth.onUserChange((user) => {
    setLoggerUser(user?.uid);
    const wasKept = isFirstReport;
    isFirstReport = false;
    if (!user) return becomeSignedOut(session);

    const { uid: owner } = useDataOwner.getState();
    if (owner !== null && owner !== user.uid) {
      wantSignOut();
      becomeSignedOut(session);
    }
    useDataOwner.setState({ uid: user.uid, signOut: null });
    void hydrate(session, user);
    if (wasKept) void lookUpKeptUser(session);
  });

  return () => {
    stopListening();
    stopWatching();
  };
}

/**
 * The device's record of a returning user may be old. Nobody waits for the news; an account that is gone or closed is
 * signed out by the sign-in service's own word, and any other failure means nothing.
 */
async function lookUpKeptUser(session: Session): Promise<void> {
  try {
    if (session.getState().kind === "verifying") return void (await checkEmailVerified(session));
    await session.services.auth.reload();
  } catch {
    return;
  }
  const state = session.getState();
  if (state.kind === "authenticated") session.setState({ ...state });
}

/** Whether the user has opened the link in the verification mail; if so, the session moves on. */
export async function checkEmailVerified(session: Session): Promise<boolean> {
  const { auth } = session.services;
  if (!auth.currentUser()) return false;
  await untilSignOut(auth.reload());
  const user = auth.currentUser();
  if (!user?.emailVerified) return false;
  // The token at hand still says that the address is unverified.
  await untilSignOut(user.getIdToken(true));
  await hydrate(session, user);
  return true;
}

/** Takes a signed-in user on to the state that it can use the app in. Never rejects. */
export async function hydrate(session: Session, user: AuthUser): Promise<void> {
  if (needsEmailVerification(user)) {
    session.setState({ kind: "verifying", user, emailSent: session.mailedUser === user.uid });
    session.mailedUser = undefined;
    return;
  }

  const { queryClient } = session;
  const query = session.services.account.statusQuery();
  const cached = queryClient.getQueryData<StatusResponse>(query.queryKey);
  if (cached) {
    authenticate(session, user, cached.data);
    void queryClient.prefetchQuery(query);
    return;
  }

  const hydrating: AuthState = { kind: "hydrating", user };
  session.setState(hydrating);
  try {
    const status = await loadStatus(session, user);
    if (isCurrent(session, user)) authenticate(session, user, status);
    else giveUp(session, hydrating);
  } catch (failure) {
    // Whoever emptied the cache under the request is moving the state on.
    if (isCancelledError(failure)) return;
    if (!isCurrent(session, user)) return giveUp(session, hydrating);
    if (failure instanceof SessionExpiredError) return signOutExpired(session);
    logger.error(failure, "ERROR/AUTH/HYDRATION_FAILED");
    session.setState({ kind: "error", message: messageFor(failure) });
  }
}

/** The server knows nothing of a user whose sign-up was cut short, on this device or another. */
async function loadStatus(session: Session, user: AuthUser): Promise<UserStatus> {
  const { account } = session.services;
  if (isUnfinished(user.email)) await setUpAccount(account.initialize, user);
  try {
    return await fetchStatus(session);
  } catch (failure) {
    if (!(failure instanceof ServiceError && failure.status === 403)) throw failure;
    await setUpAccount(account.initialize, user);
    return fetchStatus(session);
  }
}

/** Ends within the time limit of one request: nobody can do anything before the status is there. */
async function fetchStatus({ services, queryClient }: Session): Promise<UserStatus> {
  const query = services.account.statusQuery();
  try {
    // Asks at once also while the cache takes the device for offline, which may be wrong.
    return (await withTimeLimit(() => queryClient.fetchQuery({ ...query, networkMode: "always" }))).data;
  } catch (failure) {
    // The next try would wait for a request that is still under way.
    if (failure instanceof TimeoutError) await queryClient.cancelQueries({ queryKey: query.queryKey, exact: true });
    throw failure;
  }
}

async function signOutExpired(session: Session): Promise<void> {
  clearQueryCache(session);
  await session.services.auth.signOut().catch((failure) => logger.error(failure, "ERROR/AUTH/SIGN_OUT_FAILED"));
}

function authenticate(session: Session, user: AuthUser, status: UserStatus): void {
  markFinished(user);
  session.setState({ kind: "authenticated", user, status });
  analytics.identify({ id: user.uid, email: user.email, name: user.displayName });
}

function isCurrent({ services }: Session, user: AuthUser): boolean {
  return services.auth.currentUser()?.uid === user.uid;
}

/**
 * The user left while its status was on the way. Whoever came after it has a state already; if nobody did, the
 * sign-in service may have nothing more to report.
 */
function giveUp(session: Session, hydrating: AuthState): void {
  if (!session.services.auth.currentUser() && session.getState() === hydrating) becomeSignedOut(session);
}
