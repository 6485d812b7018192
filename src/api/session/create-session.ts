import { QueryClient } from "@tanstack/react-query";

import { analytics } from "@/utils/analytics";
import { logger } from "@/utils/logger";
import { deviceStore, untilSignOut } from "@/utils/stores";

import { authErrorCode, withUserText } from "../auth/auth-errors";
import { cancelSignIn, signIn, signInWithGoogle, signUp } from "./sign-in";
import { deleteAccount, signOut } from "./sign-out";
import {
  bindAuth,
  checkEmailVerified,
  hydrate,
  reloadUser,
  type AuthState,
  type Session,
  type SessionServices,
} from "./session";

/** Pass the errors of the actions to `describeError` for the text to show. */
export type AuthStore = {
  state: AuthState;
  isGoogleSignInAvailable: boolean;
  signIn: (email: string, password: string) => Promise<void>;
  /** Also resolves when the user closes Google's account chooser. */
  signInWithGoogle: () => Promise<void>;
  signUp: (name: string, email: string, password: string) => Promise<void>;
  /** Cancels a running sign-in or sign-up. */
  cancelSignIn: () => void;
  checkEmailVerified: () => Promise<boolean>;
  sendVerificationEmail: () => Promise<void>;
  sendPasswordReset: (email: string) => Promise<void>;
  updateName: (name: string) => Promise<void>;
  signOut: () => Promise<void>;
  deleteAccount: () => Promise<void>;
  refreshStatus: () => Promise<void>;
  /** Loads the name and address, which may have been changed on another device. Never rejects. */
  reloadUser: () => Promise<void>;
};

export function createSession(services: SessionServices) {
  const useAuth = deviceStore<AuthStore>()(() => ({
    state: { kind: "booting" },
    isGoogleSignInAvailable: services.google.isAvailable,
    signIn: (email, password) => signIn(session, email, password),
    signInWithGoogle: () => signInWithGoogle(session),
    signUp: (name, email, password) => signUp(session, name, email, password),
    cancelSignIn: () => cancelSignIn(session),
    checkEmailVerified: () => checkEmailVerified(session),
    sendVerificationEmail: () => sendVerificationEmail(session),
    sendPasswordReset: (email) => sendPasswordReset(session, email),
    updateName: (name) => updateName(session, name),
    signOut: () => signOut(session),
    deleteAccount: () => deleteAccount(session),
    refreshStatus: () => refreshStatus(session),
    reloadUser: () => reloadUser(session),
  }));

  const session: Session = {
    services,
    queryClient: new QueryClient(),
    getState: () => useAuth.getState().state,
    setState: (state) => useAuth.setState({ state }),
    onStateChange: (listener) =>
      useAuth.subscribe(({ state }, previous) => {
        if (state !== previous.state) listener(state);
      }),
  };

  return { useAuth, bindAuth: (queryClient: QueryClient) => bindAuth(session, queryClient) };
}

async function sendVerificationEmail({ services: { auth } }: Session): Promise<void> {
  const user = auth.currentUser();
  if (user) await withUserText(() => auth.sendVerificationEmail(user));
}

/** Also succeeds for an address without an account, so that nobody can find out who has one. */
async function sendPasswordReset({ services: { auth } }: Session, email: string): Promise<void> {
  const isKnown = await withUserText(async () => {
    try {
      await auth.sendPasswordReset(email.trim());
      return true;
    } catch (failure) {
      if (authErrorCode(failure) === "auth/user-not-found") return false;
      throw failure;
    }
  });
  if (isKnown) analytics.track({ name: "request_password_change_email" });
}

async function updateName(session: Session, name: string): Promise<void> {
  const { auth } = session.services;
  const user = auth.currentUser();
  if (!user) return;
  const save = () => auth.setDisplayName(user, name.trim());
  await withUserText(async () => {
    try {
      await save();
    } catch (failure) {
      // Only the response may have been lost. Saving the same name twice does no harm.
      if (authErrorCode(failure) !== "auth/network-request-failed") throw failure;
      await save();
    }
  });
  // The server reads the name from the token. If renewing it fails, the next token will contain the name.
  const renewal = user.getIdToken(true);
  await untilSignOut(renewal.catch((failure) => logger.error(failure, "ERROR/AUTH/TOKEN_REFRESH_FAILED")));
  const state = session.getState();
  if (state.kind === "authenticated") session.setState({ ...state, user });
}

async function refreshStatus(session: Session): Promise<void> {
  const user = session.services.auth.currentUser();
  if (user) await hydrate(session, user);
}
