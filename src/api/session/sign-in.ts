import { analytics } from "@/utils/analytics";
import { logger } from "@/utils/logger";

import { withUserText } from "../auth/auth-errors";
import type { AuthUser } from "../auth/auth-service";
import { createOrResumeAccount, restoreName, finishSignUp, setUserName, createServerAccount } from "./sign-up";
import { getGoogleSignInModule, type Session } from "./session";

type SignInResult = { user: AuthUser; isNew: boolean; method: "email" | "google" };

/**
 * Runs one attempt to sign in. `setCurrentUser` makes the SDK report the user, and `bindAuth` then changes the state.
 * An attempt that was cancelled or replaced by a newer one has no effect.
 */
async function attempt(session: Session, getResult: () => Promise<SignInResult | null>): Promise<void> {
  const thisAttempt = (session.attempt = {});
  const isCancelled = () => session.attempt !== thisAttempt;
  session.setState({ kind: "authenticating" });
  try {
    await withUserText(async () => {
      const result = await getResult();
      if (isCancelled()) return;
      if (!result) return session.setState({ kind: "signedOut" });
      const { user, isNew, method } = result;
      analytics.track({ name: isNew ? "sign_up" : "login", parameters: { method } });
      if (isNew) finishSignUp(user);
      await session.services.auth.setCurrentUser(user);
    });
  } catch (failure) {
    if (isCancelled()) return;
    session.setState({ kind: "signedOut" });
    throw failure;
  }
}

export function cancelSignIn(session: Session): void {
  session.attempt = undefined;
  if (session.getState().kind === "authenticating") session.setState({ kind: "signedOut" });
}

export const signIn = (session: Session, email: string, password: string) =>
  attempt(session, async () => {
    const { auth } = session.services;
    const user = await auth.checkPassword(email.trim(), password);
    await restoreName(auth, user);
    return { user, isNew: false, method: "email" };
  });

export const signInWithGoogle = (session: Session) =>
  attempt(session, async () => {
    const { account, auth } = session.services;
    const google = await getGoogleSignInModule(session);
    await google.checkPlayServices();
    const idToken = await google.requestIdToken();
    if (idToken === null) return null;
    const { user, isNewUser } = await auth.checkGoogleToken(idToken);
    if (isNewUser) await createServerAccount(account.initialize, user);
    return { user, isNew: isNewUser, method: "google" };
  });

export const signUp = (session: Session, name: string, email: string, password: string) =>
  attempt(session, async () => {
    const { account, auth } = session.services;
    const user = await createOrResumeAccount(auth, name.trim(), email.trim(), password);
    // No interrupted sign-up has come this far: the user has had the account for longer.
    if (user.emailVerified) return { user, isNew: false, method: "email" };
    await setUserName(auth, user, name.trim());
    await createServerAccount(account.initialize, user);
    try {
      await auth.sendVerificationEmail(user);
      session.mailedUser = user.uid;
    } catch (failure) {
      // The account exists, and the user can request the mail on the next screen.
      logger.error(failure, "ERROR/AUTH/VERIFICATION_MAIL_FAILED");
    }
    return { user, isNew: true, method: "email" };
  });
