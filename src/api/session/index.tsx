import { useQueryClient } from "@tanstack/react-query";
import { useEffect, type ReactNode } from "react";

import { isGoogleSignInAvailable, loadGoogleSignIn } from "@/platform/kits/google-sign-in";
import { GOOGLE_WEB_CLIENT_ID } from "@/platform/settings";

import { accountCalls } from "./account-calls";
import { authService } from "./auth-service";
import { createSession } from "./create-session";

export type { AuthState } from "./session";

/** Who is signed in, and how far the app has got with that user. */
export const { useAuth, bindAuth } = createSession({
  auth: authService,
  google: { isAvailable: isGoogleSignInAvailable, load: () => loadGoogleSignIn(GOOGLE_WEB_CLIENT_ID) },
  account: accountCalls,
});

/** Starts the session, which lives as long as the server-state cache. */
export function AuthProvider({ children }: { children: ReactNode }) {
  const queryClient = useQueryClient();
  useEffect(() => bindAuth(queryClient), [queryClient]);
  return children;
}
