import { useQueryClient } from "@tanstack/react-query";
import { useEffect, type ReactNode } from "react";

import { isGoogleSignInAvailable, loadGoogleSignIn } from "@/platform/kits/google-sign-in";
import { GOOGLE_WEB_CLIENT_ID } from "@/platform/settings";

import { authService } from "../auth/auth-service";
import { accountCalls } from "./account-calls";
import { createSession } from "./create-session";

export type { AuthState } from "./session";

/** The session: who is signed in, and the actions to sign in and out. */
export const { useAuth, bindAuth } = createSession({
  auth: authService,
  google: { isAvailable: isGoogleSignInAvailable, load: () => loadGoogleSignIn(GOOGLE_WEB_CLIENT_ID) },
  account: accountCalls,
});

/** Connects the session to the query cache and the sign-in service. */
export function AuthProvider({ children }: { children: ReactNode }) {
  const queryClient = useQueryClient();
  useEffect(() => bindAuth(queryClient), [queryClient]);
  return children;
}
