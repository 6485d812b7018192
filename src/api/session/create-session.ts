import type { QueryClient } from "@tanstack/react-query";

import {
  deleteAccount,
  refreshStatus,
  sendPasswordReset,
  sendVerificationEmail,
  signIn,
  signInWithGoogle,
  signOut,
  signUp,
  updateName,
} from "./actions";
import type { AuthUser } from "./auth-service";
import { bindAuth, checkEmailVerified, hydrate, type AuthState, type Session, type SessionServices } from "./session";
import { deviceStore } from "@/utils/stores";

/** What the actions reject with, `describeError` turns into the text to show. */
export type AuthStore = {
  state: AuthState;
  isGoogleSignInAvailable: boolean;
  hydrate: (user: AuthUser) => Promise<void>;
  signIn: (email: string, password: string) => Promise<void>;
  /** Resolves also when the user closes Google's chooser. */
  signInWithGoogle: () => Promise<void>;
  signUp: (name: string, email: string, password: string) => Promise<void>;
  checkEmailVerified: () => Promise<boolean>;
  sendVerificationEmail: () => Promise<void>;
  sendPasswordReset: (email: string) => Promise<void>;
  updateName: (name: string) => Promise<void>;
  signOut: () => Promise<void>;
  deleteAccount: () => Promise<void>;
  refreshStatus: () => Promise<void>;
};

export function createSession(services: SessionServices) {
  const useAuth = deviceStore<AuthStore>()(() => ({
    state: { kind: "booting" },
    isGoogleSignInAvailable: services.google.isAvailable,
    hydrate: (user) => hydrate(session, user),
    signIn: (email, password) => signIn(session, email, password),
    signInWithGoogle: () => signInWithGoogle(session),
    signUp: (name, email, password) => signUp(session, name, email, password),
    checkEmailVerified: () => checkEmailVerified(session),
    sendVerificationEmail: () => sendVerificationEmail(session),
    sendPasswordReset: (email) => sendPasswordReset(session, email),
    updateName: (name) => updateName(session, name),
    signOut: () => signOut(session),
    deleteAccount: () => deleteAccount(session),
    refreshStatus: () => refreshStatus(session),
  }));

  const session: Session = {
    services,
    getState: () => useAuth.getState().state,
    setState: (state) => useAuth.setState({ state }),
    onStateChange: (listener) =>
      useAuth.subscribe(({ state }, previous) => {
        if (state !== previous.state) listener(state);
      }),
    isInteractive: false,
  };

  return { useAuth, bindAuth: (queryClient: QueryClient) => bindAuth(session, queryClient) };
}
