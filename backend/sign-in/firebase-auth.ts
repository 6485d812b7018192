/*
 * Answers the sign-in calls of the `firebase` package from the accounts in memory. One route looks
 * up an operation by the name in its address and runs it on the current state. The other trades a
 * refresh token for a new ID token. Operations that sign someone in end with `openSession`, and
 * failures are thrown as sign-in errors whose message is the code that the client reads.
 */
import { type Context, Hono } from "hono";

import type { Account, Server, State } from "../state.ts";
import {
  accountByEmail,
  changePassword,
  checkToken,
  createAccount,
  decode,
  openSession,
  throwSignInError,
  type SignInError,
} from "./accounts.ts";
import { redeemMail, sendMail } from "./mails.ts";

type Body = Record<string, string | undefined>;
type Operation = (state: State, body: Body, server: Server) => object | void;

/**
 * Returns the password itself, so that it can be checked right where it is used: "12345" throws,
 * "123456" passes.
 */
export const checkedPassword = (password?: string) =>
  password && password.length >= 6
    ? password
    : throwSignInError("WEAK_PASSWORD : Password should be at least 6 characters");

function accountOfToken(state: State, idToken = ""): Account {
  // To the `firebase` package, an expired token here means that the session is over.
  const check = checkToken(state, idToken, false);
  if ("account" in check) return check.account;
  // A missing or invalid token and one of a deleted account all become USER_NOT_FOUND.
  return throwSignInError(check.problem === "TOKEN_EXPIRED" ? "TOKEN_EXPIRED" : "USER_NOT_FOUND");
}

function readGoogleToken(postBody?: string): { sub: string; email: string; name?: string; picture?: string } {
  const token = new URLSearchParams(postBody).get("id_token") ?? "";
  try {
    // The token is either plain JSON or a JWT, whose second part holds the claims. Text that is
    // neither, such as "abc", fails to parse and becomes INVALID_IDP_RESPONSE.
    return token.startsWith("{") ? JSON.parse(token) : decode(token.split(".")[1]);
  } catch {
    return throwSignInError("INVALID_IDP_RESPONSE");
  }
}

/**
 * Reads back what `openSession` encoded. Unlike the ID token, it is a single part without dots.
 */
function readRefreshToken(form: string): { localId: string; provider: string; number: number } {
  try {
    return decode(new URLSearchParams(form).get("refresh_token") ?? "");
  } catch {
    return throwSignInError("INVALID_REFRESH_TOKEN");
  }
}

/** The operations that the `firebase` package calls, by their names in Google's Identity Toolkit. */
const OPERATIONS: Record<string, Operation> = {
  signUp(state, { email = "", password }) {
    if (!/^\S+@\S+\.\S+$/.test(email)) throwSignInError("INVALID_EMAIL");
    if (accountByEmail(state, email)) throwSignInError("EMAIL_EXISTS");
    // The password is checked before `createAccount` runs, so a weak one leaves no account behind.
    const account = createAccount(state, { email, password: checkedPassword(password) });
    return { kind: "identitytoolkit#SignupNewUserResponse", ...openSession(state, account, "password") };
  },

  signInWithPassword(state, { email, password }) {
    const account = accountByEmail(state, email);
    // An account made through Google has no password. The first test keeps a call that also leaves
    // it out from matching. An unknown address and a wrong password give the same code.
    if (!account?.password || account.password !== password) return throwSignInError("INVALID_LOGIN_CREDENTIALS");
    return { registered: true, ...openSession(state, account, "password") };
  },

  signInWithIdp(state, { postBody }) {
    const google = readGoogleToken(postBody);
    // The Google id goes first, since it still matches after the e-mail address has changed. The
    // address then finds an account that was made with a password.
    const known =
      [...state.accounts.values()].find((account) => account.googleId === google.sub) ??
      accountByEmail(state, google.email);
    const account =
      known ?? createAccount(state, { email: google.email, displayName: google.name, photoUrl: google.picture });
    // Also runs for a known account: one made with a password is linked here and can be used both
    // ways from then on.
    Object.assign(account, { googleId: google.sub, emailVerified: true });
    return {
      ...openSession(state, account, "google.com"),
      providerId: "google.com",
      isNewUser: !known,
      rawUserInfo: JSON.stringify(google),
    };
  },

  lookup(state, { idToken }) {
    // Takes the password, the Google id and the token limits out, so that `account` holds only
    // what may be sent.
    const { password, googleId, validFromToken: _, sessionsFromToken: __, ...account } = accountOfToken(state, idToken);
    const { email, displayName, photoUrl } = account;
    const providers = [...(password ? [["password", email]] : []), ...(googleId ? [["google.com", googleId]] : [])];
    const providerUserInfo = providers.map(([providerId, rawId]) => ({
      providerId,
      rawId,
      email,
      displayName,
      photoUrl,
    }));
    // The "x" only tells that there is a password. Without one the field is undefined and JSON
    // leaves it out.
    return { users: [{ ...account, passwordHash: password && "x", providerUserInfo }] };
  },

  update(state, { oobCode, idToken, password, displayName, photoUrl }) {
    // The code from a mail stands in for a token. As no password is passed on, the code of a
    // PASSWORD_RESET mail is refused here.
    if (oobCode) {
      const account = redeemMail(state, oobCode);
      return { email: account.email, emailVerified: account.emailVerified };
    }
    const account = accountOfToken(state, idToken);
    // Has to come before `openSession` below. With a `tokenCount` of 7, the limit becomes 8 and
    // the new session gets number 8, so this device stays signed in while tokens up to 7 are over.
    if (password) changePassword(state, account, checkedPassword(password));
    // Only a missing field is left alone: an empty text replaces the old value.
    if (displayName !== undefined) account.displayName = displayName;
    if (photoUrl !== undefined) account.photoUrl = photoUrl;
    return { ...openSession(state, account, account.password ? "password" : "google.com"), photoUrl: account.photoUrl };
  },

  sendOobCode(state, { requestType, email, newEmail, idToken }, server) {
    const to = email ?? accountOfToken(state, idToken).email;
    // The response is the same without an account, so that nobody can find out who has one.
    if (accountByEmail(state, to)) sendMail(server, { to, kind: requestType, newEmail });
    return { email: to };
  },

  resetPassword(state, { oobCode = "", newPassword }) {
    const mail = state.mails.find(({ code, isUsed }) => code === oobCode && !isUsed);
    if (!mail) return throwSignInError("INVALID_OOB_CODE");
    // Without a new password this only looks the code up, and it can still be used afterwards. A
    // weak password throws before `redeemMail` runs, so it doesn't use up the code.
    if (newPassword) redeemMail(state, oobCode, checkedPassword(newPassword));
    return { email: mail.to, requestType: mail.kind };
  },

  delete(state, { idToken }) {
    const { localId } = accountOfToken(state, idToken);
    // From here on the account's tokens fail too, because they are looked up by this id.
    state.accounts.delete(localId);
    state.users.delete(localId);
  },
};

export function signInErrorResponse(c: Context, { message }: SignInError): Response {
  return c.json({ error: { code: 400, message, errors: [{ message, reason: "invalid", domain: "global" }] } }, 400);
}

/** The part of Firebase Authentication's REST interface that the `firebase` package uses. */
export function firebaseAuth(server: Server): Hono {
  const app = new Hono();

  app.post("/identitytoolkit.googleapis.com/v1/:call", async (c) => {
    // "accounts:signUp" becomes "signUp", the key in the table.
    const operation =
      OPERATIONS[c.req.param("call").replace("accounts:", "")] ?? throwSignInError("OPERATION_NOT_ALLOWED");
    // `server.state` is read on each call because a reset replaces it. An operation without a
    // result, such as `delete`, answers with {}.
    return c.json(operation(server.state, await c.req.json(), server) ?? {});
  });

  app.post("/securetoken.googleapis.com/v1/token", async (c) => {
    const { state } = server;
    const { localId, provider, number } = readRefreshToken(await c.req.text());
    const account = state.accounts.get(localId) ?? throwSignInError("USER_NOT_FOUND");
    // Compares with the limit for sessions, not the one for ID tokens. After `expireTokens` a
    // client can therefore still renew its token, but after a password change it can't.
    if (number < account.sessionsFromToken) throwSignInError("TOKEN_EXPIRED");
    const { idToken, refreshToken, expiresIn } = openSession(state, account, provider);
    return c.json({
      id_token: idToken,
      access_token: idToken,
      refresh_token: refreshToken,
      expires_in: expiresIn,
      token_type: "Bearer",
      user_id: localId,
    });
  });

  return app;
}
