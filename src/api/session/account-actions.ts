import { analytics } from "@/utils/analytics";
import { logger } from "@/utils/logger";

import { authErrorCode, withUserText } from "./auth-errors";
import { hydrate } from "./hydrate";
import { becomeSignedOut, clearQueryCache, type Session } from "./session";
import { getGoogleSignInModule } from "./sign-in";

/** Whether the user has opened the link in the verification mail; if so, the session moves on. */
export async function checkEmailVerified(session: Session): Promise<boolean> {
  const { auth } = session.services;
  if (!auth.currentUser()) return false;
  await auth.reload();
  const user = auth.currentUser();
  if (!user?.emailVerified) return false;
  // The token at hand still says that the address is unverified.
  await user.getIdToken(true);
  await hydrate(session, user);
  return true;
}

export async function sendVerificationEmail({ services: { auth } }: Session): Promise<void> {
  if (auth.currentUser()) await withUserText(() => auth.sendVerificationEmail());
}

/** Succeeds for an address without an account too: who has one is nobody else's business. */
export async function sendPasswordReset({ services: { auth } }: Session, email: string): Promise<void> {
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

export async function updateName(session: Session, name: string): Promise<void> {
  const { auth } = session.services;
  if (!auth.currentUser()) return;
  await withUserText(() => auth.setDisplayName(name.trim()));
  // The name is saved. Without a new token now, the backend learns of it with the next one.
  await auth.getIdToken(true).catch((failure) => logger.error(failure, "ERROR/AUTH/TOKEN_REFRESH_FAILED"));
  const user = auth.currentUser();
  const state = session.getState();
  if (user && state.kind === "authenticated") session.setState({ ...state, user });
}

export async function signOut(session: Session): Promise<void> {
  const { auth, google } = session.services;
  clearQueryCache(session.queryClient);
  await auth.signOut();
  if (google.isAvailable) await (await getGoogleSignInModule(session)).signOut();
}

export async function deleteAccount(session: Session): Promise<void> {
  await session.services.account.deleteData();
  // The account is gone, whatever becomes of the sign-out.
  await signOut(session).catch((failure) => logger.error(failure, "ERROR/AUTH/SIGN_OUT_FAILED"));
  if (session.getState().kind === "authenticated") becomeSignedOut(session, session.queryClient);
}

export async function refreshStatus(session: Session): Promise<void> {
  const user = session.services.auth.currentUser();
  if (user) await hydrate(session, user);
}
