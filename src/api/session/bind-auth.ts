/*
 * Turns each report of the sign-in service into a session state: signed out without a user,
 * otherwise hydrated.
 */
import type { QueryClient } from "@tanstack/react-query";

import { setCrashKey, setLoggerUser } from "@/utils/logger";

import { hydrate } from "./hydrate";
import { becomeSignedOut, type Session } from "./session";

/** Lets the session follow the sign-in service's reports. Returns the way to stop. */
export function bindAuth(session: Session, queryClient: QueryClient): () => void {
  session.queryClient = queryClient;
  // Watching starts before the state is set, so that "booting" is recorded too.
  const stopWatching = session.onStateChange(({ kind }) => setCrashKey("auth_state", kind));
  session.setState({ kind: "booting" });

  const stopListening = session.services.auth.onUserChange((user) => {
    setLoggerUser(user?.email);
    if (!user) becomeSignedOut(session, queryClient);
    else if (!session.isInteractive) void hydrate(session, user);
  });

  return () => {
    stopListening();
    stopWatching();
    // A later binding may have put its own client here, which must stay.
    if (session.queryClient === queryClient) session.queryClient = undefined;
  };
}
