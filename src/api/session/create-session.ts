import type { QueryClient } from "@tanstack/react-query";

import { t } from "@/i18n";
import type { GoogleSignIn } from "@/platform/google-sign-in";
import { analytics } from "@/utils/analytics";
import { logger } from "@/utils/logger";
import { deviceStore } from "@/utils/stores";

import { UserFacingError } from "../errors";
import { authErrorCode, withUserText } from "./auth-errors";
import type { AuthUser } from "./auth-service";
import {
  becomeSignedOut,
  bindAuth,
  checkEmailVerified,
  clearQueryCache,
  hydrate,
  signOutOfService,
  type AuthState,
  type Session,
  type SessionServices,
} from "./session";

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

/** The state moves on when the sign-in service reports the user. */
async function signIn(session: Session, email: string, password: string): Promise<void> {
  session.setState({ kind: "authenticating" });
  try {
    await withUserText(() => session.services.auth.signIn(email.trim(), password));
  } catch (failure) {
    session.setState({ kind: "signedOut" });
    throw failure;
  }
  analytics.track({ name: "login", parameters: { method: "email" } });
}

function signInWithGoogle(session: Session): Promise<void> {
  const { auth } = session.services;
  return interactively(session, async () => {
    const google = await getGoogleSignInModule(session);
    await google.checkPlayServices();
    const idToken = await google.requestIdToken();
    if (idToken === null) {
      session.setState({ kind: "signedOut" });
      return;
    }
    const { user, isNewUser } = await auth.signInWithGoogle(idToken);
    if (isNewUser) await initializeNewUser(session, user);
    analytics.track({ name: isNewUser ? "sign_up" : "login", parameters: { method: "google" } });
    await hydrate(session, user);
  });
}

function signUp(session: Session, name: string, email: string, password: string): Promise<void> {
  const { auth } = session.services;
  return interactively(session, async () => {
    const user = await auth.createAccount(email.trim(), password);
    await initializeNewUser(session, user, async () => {
      await auth.setDisplayName(name.trim());
      await user.getIdToken(true);
    });
    analytics.track({ name: "sign_up", parameters: { method: "email" } });
    await auth.sendVerificationEmail();
    session.setState({ kind: "verifying", user, emailSent: true });
  });
}

/** A flow that moves the state itself. When it fails, nobody is signed in. */
async function interactively(session: Session, flow: () => Promise<void>): Promise<void> {
  const { queryClient } = session;
  session.setState({ kind: "authenticating" });
  session.isInteractive = true;
  try {
    await withUserText(flow);
  } catch (failure) {
    clearQueryCache(queryClient);
    await signOutOfService(session);
    session.setState({ kind: "signedOut" });
    throw failure;
  } finally {
    session.isInteractive = false;
  }
}

/**
 * Has the backend make its account of a new user. No later sign-in does that, so a user for whom it fails is deleted:
 * its address would be taken and of no use.
 */
async function initializeNewUser(session: Session, user: AuthUser, prepare?: () => Promise<void>): Promise<void> {
  const { account, auth } = session.services;
  try {
    await prepare?.();
    await account.initialize(user);
  } catch (failure) {
    if (auth.currentUser()?.uid === user.uid) {
      await auth.deleteAccount().catch((error) => logger.error(error, "ERROR/AUTH/NEW_USER_NOT_DELETED"));
    }
    throw failure;
  }
}

/** Google Sign-In, loaded when it is first needed. A load that failed stays failed until the app starts again. */
async function getGoogleSignInModule(session: Session): Promise<GoogleSignIn> {
  const { google } = session.services;
  if (!google.isAvailable) throw new UserFacingError(t("auth.errors.googleSignInUnavailable"));
  return (session.googleSignIn ??= google.load());
}

async function sendVerificationEmail({ services: { auth } }: Session): Promise<void> {
  if (auth.currentUser()) await withUserText(() => auth.sendVerificationEmail());
}

/** Succeeds for an address without an account too: who has one is nobody else's business. */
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
  if (!auth.currentUser()) return;
  await withUserText(() => auth.setDisplayName(name.trim()));
  // The name is saved. Without a new token now, the backend learns of it with the next one.
  await auth.getIdToken(true).catch((failure) => logger.error(failure, "ERROR/AUTH/TOKEN_REFRESH_FAILED"));
  const user = auth.currentUser();
  const state = session.getState();
  if (user && state.kind === "authenticated") session.setState({ ...state, user });
}

async function signOut(session: Session): Promise<void> {
  const { auth, google } = session.services;
  clearQueryCache(session.queryClient);
  await auth.signOut();
  if (google.isAvailable) await (await getGoogleSignInModule(session)).signOut();
}

async function deleteAccount(session: Session): Promise<void> {
  await session.services.account.deleteData();
  // The account is gone, whatever becomes of the sign-out.
  await signOut(session).catch((failure) => logger.error(failure, "ERROR/AUTH/SIGN_OUT_FAILED"));
  if (session.getState().kind === "authenticated") becomeSignedOut(session, session.queryClient);
}

async function refreshStatus(session: Session): Promise<void> {
  const user = session.services.auth.currentUser();
  if (user) await hydrate(session, user);
}
