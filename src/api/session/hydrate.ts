import { isCancelledError, type QueryClient } from "@tanstack/react-query";

import { analytics } from "@/utils/analytics";
import { logger } from "@/utils/logger";

import { SessionExpiredError } from "../errors";
import type { UserStatus } from "../records";
import { messageFor } from "./auth-errors";
import type { AuthUser } from "./auth-service";
import { needsEmailVerification, type AuthState } from "./auth-state";
import { becomeSignedOut, clearQueryCache, signOutOfService, type Session } from "./session";

const LONGEST_WAIT_MS = 30_000;

/** Takes a signed-in user on to the state that it can use the app in. Never rejects. */
export async function hydrate(session: Session, user: AuthUser): Promise<void> {
  if (needsEmailVerification(user)) {
    session.setState({ kind: "verifying", user, emailSent: false });
    return;
  }

  const { queryClient } = session;
  const query = session.services.account.statusQuery();
  const cached = queryClient?.getQueryData<{ data: UserStatus }>(query.queryKey);
  if (queryClient && cached) {
    authenticate(session, user, cached.data);
    void queryClient.prefetchQuery(query);
    return;
  }

  const hydrating: AuthState = { kind: "hydrating", user };
  session.setState(hydrating);
  try {
    const status = await fetchStatus(session, queryClient);
    if (isCurrent(session, user)) authenticate(session, user, status);
    else giveUp(session, hydrating, queryClient);
  } catch (failure) {
    // Whoever emptied the cache under the request is moving the state on.
    if (isCancelledError(failure)) return;
    if (!isCurrent(session, user)) return giveUp(session, hydrating, queryClient);
    if (failure instanceof SessionExpiredError) return signOutExpired(session, queryClient);
    logger.error(failure, "ERROR/AUTH/HYDRATION_FAILED");
    session.setState({ kind: "error", message: messageFor(failure) });
  }
}

async function fetchStatus({ services }: Session, queryClient: QueryClient | undefined): Promise<UserStatus> {
  if (!queryClient) return inTime(services.account.getStatus());
  const query = services.account.statusQuery();
  try {
    // Asks at once also while the cache takes the device for offline, which may be wrong.
    return (await inTime(queryClient.fetchQuery({ ...query, networkMode: "always" }))).data;
  } catch (failure) {
    // The next try would wait for a request that is still under way.
    if (failure instanceof StatusTimeout) await queryClient.cancelQueries({ queryKey: query.queryKey, exact: true });
    throw failure;
  }
}

class StatusTimeout extends Error {
  constructor() {
    super("The user status timed out.");
  }
}

/** A network may take a request and never answer, and the user can't do anything before the status is there. */
function inTime<Result>(work: Promise<Result>): Promise<Result> {
  let timer: ReturnType<typeof setTimeout>;
  const timeout = new Promise<never>((_resolve, reject) => {
    timer = setTimeout(() => reject(new StatusTimeout()), LONGEST_WAIT_MS);
  });
  return Promise.race([work, timeout]).finally(() => clearTimeout(timer));
}

async function signOutExpired(session: Session, queryClient: QueryClient | undefined): Promise<void> {
  clearQueryCache(queryClient);
  await signOutOfService(session);
}

function authenticate(session: Session, user: AuthUser, status: UserStatus): void {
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
function giveUp(session: Session, hydrating: AuthState, queryClient: QueryClient | undefined): void {
  if (!session.services.auth.currentUser() && session.getState() === hydrating) becomeSignedOut(session, queryClient);
}
