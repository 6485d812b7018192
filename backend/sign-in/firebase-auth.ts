import { type Context, Hono } from "hono";

import type { Account, Service, State } from "../state.ts";
import {
  accountByEmail,
  changePassword,
  checkToken,
  createAccount,
  decode,
  openSession,
  refuseSignIn,
  type SignInRefusal,
} from "./accounts.ts";
import { redeemMail, sendMail } from "./mails.ts";

type Body = Record<string, string | undefined>;
type Operation = (state: State, body: Body, service: Service) => object | void;

export const checkedPassword = (password?: string) =>
  password && password.length >= 6
    ? password
    : refuseSignIn("WEAK_PASSWORD : Password should be at least 6 characters");

function signedIn(state: State, idToken = ""): Account {
  // To the `firebase` package, an expired token here means that the session is over.
  const check = checkToken(state, idToken, false);
  if ("account" in check) return check.account;
  return refuseSignIn(check.problem === "TOKEN_EXPIRED" ? "TOKEN_EXPIRED" : "USER_NOT_FOUND");
}

function readGoogleToken(postBody?: string): { sub: string; email: string; name?: string; picture?: string } {
  const token = new URLSearchParams(postBody).get("id_token") ?? "";
  try {
    return token.startsWith("{") ? JSON.parse(token) : decode(token.split(".")[1]);
  } catch {
    return refuseSignIn("INVALID_IDP_RESPONSE");
  }
}

function readRefreshToken(form: string): { localId: string; provider: string; number: number } {
  try {
    return decode(new URLSearchParams(form).get("refresh_token") ?? "");
  } catch {
    return refuseSignIn("INVALID_REFRESH_TOKEN");
  }
}

/** The operations that the `firebase` package calls, by their names in Google's Identity Toolkit. */
const OPERATIONS: Record<string, Operation> = {
  signUp(state, { email = "", password }) {
    if (!/^\S+@\S+\.\S+$/.test(email)) refuseSignIn("INVALID_EMAIL");
    if (accountByEmail(state, email)) refuseSignIn("EMAIL_EXISTS");
    const account = createAccount(state, { email, password: checkedPassword(password) });
    return { kind: "identitytoolkit#SignupNewUserResponse", ...openSession(state, account, "password") };
  },

  signInWithPassword(state, { email, password }) {
    const account = accountByEmail(state, email);
    if (!account?.password || account.password !== password) return refuseSignIn("INVALID_LOGIN_CREDENTIALS");
    return { registered: true, ...openSession(state, account, "password") };
  },

  signInWithIdp(state, { postBody }) {
    const google = readGoogleToken(postBody);
    const known =
      [...state.accounts.values()].find((account) => account.google === google.sub) ??
      accountByEmail(state, google.email);
    const account =
      known ?? createAccount(state, { email: google.email, displayName: google.name, photoUrl: google.picture });
    Object.assign(account, { google: google.sub, emailVerified: true });
    return {
      ...openSession(state, account, "google.com"),
      providerId: "google.com",
      isNewUser: !known,
      rawUserInfo: JSON.stringify(google),
    };
  },

  lookup(state, { idToken }) {
    const { password, google, validFromToken: _, sessionsFromToken: __, ...account } = signedIn(state, idToken);
    const { email, displayName, photoUrl } = account;
    const providers = [...(password ? [["password", email]] : []), ...(google ? [["google.com", google]] : [])];
    const providerUserInfo = providers.map(([providerId, rawId]) => ({
      providerId,
      rawId,
      email,
      displayName,
      photoUrl,
    }));
    return { users: [{ ...account, passwordHash: password && "x", providerUserInfo }] };
  },

  update(state, { oobCode, idToken, password, displayName, photoUrl }) {
    if (oobCode) {
      const account = redeemMail(state, oobCode);
      return { email: account.email, emailVerified: account.emailVerified };
    }
    const account = signedIn(state, idToken);
    if (password) changePassword(state, account, checkedPassword(password));
    if (displayName !== undefined) account.displayName = displayName;
    if (photoUrl !== undefined) account.photoUrl = photoUrl;
    return { ...openSession(state, account, account.password ? "password" : "google.com"), photoUrl: account.photoUrl };
  },

  sendOobCode(state, { requestType, email, newEmail, idToken }, service) {
    const to = email ?? signedIn(state, idToken).email;
    // Nobody learns here who has an account.
    if (accountByEmail(state, to)) sendMail(service, { to, kind: requestType, newEmail });
    return { email: to };
  },

  resetPassword(state, { oobCode = "", newPassword }) {
    const mail = state.mails.find(({ code, isUsed }) => code === oobCode && !isUsed);
    if (!mail) return refuseSignIn("INVALID_OOB_CODE");
    if (newPassword) redeemMail(state, oobCode, checkedPassword(newPassword));
    return { email: mail.to, requestType: mail.kind };
  },

  delete(state, { idToken }) {
    const { localId } = signedIn(state, idToken);
    state.accounts.delete(localId);
    state.people.delete(localId);
  },
};

export function signInRefusalAnswer(c: Context, { message }: SignInRefusal): Response {
  return c.json({ error: { code: 400, message, errors: [{ message, reason: "invalid", domain: "global" }] } }, 400);
}

/** The part of Firebase Authentication's REST interface that the `firebase` package uses. */
export function firebaseAuth(service: Service): Hono {
  const app = new Hono();

  app.post("/identitytoolkit.googleapis.com/v1/:call", async (c) => {
    const operation = OPERATIONS[c.req.param("call").replace("accounts:", "")] ?? refuseSignIn("OPERATION_NOT_ALLOWED");
    return c.json(operation(service.state, await c.req.json(), service) ?? {});
  });

  app.post("/securetoken.googleapis.com/v1/token", async (c) => {
    const { state } = service;
    const { localId, provider, number } = readRefreshToken(await c.req.text());
    const account = state.accounts.get(localId) ?? refuseSignIn("USER_NOT_FOUND");
    if (number < account.sessionsFromToken) refuseSignIn("TOKEN_EXPIRED");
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
