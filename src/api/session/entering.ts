import { analytics } from "@/utils/analytics";
import { logger } from "@/utils/logger";

import { withUserText } from "./auth-errors";
import type { AuthUser } from "./auth-service";
import { beginAccount, completeName, markFinished, nameUser, setUpAccount } from "./new-account";
import { getGoogleSignInModule, type Session } from "./session";

type Arrival = { user: AuthUser; isNew: boolean; method: "email" | "google" };

/**
 * One attempt to sign in. The state moves on when the sign-in service reports the user, whom it learns of only here:
 * an attempt that was called off, or overtaken by another, changes nothing.
 */
async function attempt(session: Session, arrive: () => Promise<Arrival | null>): Promise<void> {
  const own = (session.attempt = {});
  const isOver = () => session.attempt !== own;
  session.setState({ kind: "authenticating" });
  try {
    await withUserText(async () => {
      const arrival = await arrive();
      if (isOver()) return;
      if (!arrival) return session.setState({ kind: "signedOut" });
      const { user, isNew, method } = arrival;
      analytics.track({ name: isNew ? "sign_up" : "login", parameters: { method } });
      if (isNew) markFinished(user);
      await session.services.auth.enter(user);
    });
  } catch (failure) {
    if (isOver()) return;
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
    await completeName(auth, user);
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
    if (isNewUser) await setUpAccount(account.initialize, user);
    return { user, isNew: isNewUser, method: "google" };
  });

export const signUp = (session: Session, name: string, email: string, password: string) =>
  attempt(session, async () => {
    const { account, auth } = session.services;
    const user = await beginAccount(auth, name.trim(), email.trim(), password);
    await nameUser(auth, user, name.trim());
    await setUpAccount(account.initialize, user);
    try {
      await auth.sendVerificationEmail(user);
      session.mailedUser = user.uid;
    } catch (failure) {
      // The account is there, and the next screen offers the mail.
      logger.error(failure, "ERROR/AUTH/VERIFICATION_MAIL_FAILED");
    }
    return { user, isNew: true, method: "email" };
  });
