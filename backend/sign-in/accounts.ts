import { randomUUID } from "node:crypto";

import type { Account, State } from "../state.ts";

/** Its message is an error code of Firebase Authentication, such as "EMAIL_EXISTS". */
export class SignInError extends Error {}
export const throwSignInError = (code: string): never => {
  throw new SignInError(code);
};

const PROJECT_ID = process.env.FIREBASE_PROJECT_ID ?? "demo-zephal";
const ISSUER = `https://securetoken.google.com/${PROJECT_ID}`;
const TOKEN_SECONDS = 3600;

const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString("base64url");
export const decode = (part = "") => JSON.parse(Buffer.from(part, "base64url").toString());

export const accountByEmail = (state: State, email = "") =>
  [...state.accounts.values()].find((account) => account.email === email.trim().toLowerCase());

export function createAccount(state: State, fields: Partial<Account> & { email: string }): Account {
  const account: Account = {
    localId: randomUUID(),
    emailVerified: false,
    createdAt: String(Date.now()),
    lastLoginAt: String(Date.now()),
    validFromToken: 0,
    sessionsFromToken: 0,
    ...fields,
  };
  account.email = account.email.trim().toLowerCase();
  state.accounts.set(account.localId, account);
  return account;
}

/** Creates tokens for an account. They are unsigned, like those of Firebase's own emulator. */
export function openSession(state: State, account: Account, provider: string) {
  const now = Math.floor(Date.now() / 1000);
  const number = ++state.tokenCount;
  account.lastLoginAt = String(now * 1000);
  const { localId, email, displayName, photoUrl, emailVerified } = account;
  const claims = {
    name: displayName,
    picture: photoUrl,
    email,
    email_verified: emailVerified,
    sub: localId,
    user_id: localId,
    auth_time: now,
    iat: now,
    exp: now + TOKEN_SECONDS,
    aud: PROJECT_ID,
    iss: ISSUER,
    jti: String(number),
    firebase: { identities: {}, sign_in_provider: provider },
  };
  return {
    idToken: `${encode({ alg: "none", typ: "JWT" })}.${encode(claims)}.`,
    refreshToken: encode({ localId, provider, number }),
    expiresIn: String(TOKEN_SECONDS),
    localId,
    email,
    displayName,
  };
}

export type TokenCheck = { account: Account } | { problem: "MISSING_BEARER_TOKEN" | "INVALID_TOKEN" | "TOKEN_EXPIRED" };

/** Finds the account of a token. Without `mustBeFresh`, one that `expireTokens` made invalid is still accepted. */
export function checkToken(state: State, token: string, mustBeFresh = true): TokenCheck {
  if (!token) return { problem: "MISSING_BEARER_TOKEN" };
  try {
    const [header, claims] = token.split(".").slice(0, 2).map(decode);
    const isOurs = header.alg === "none" && claims.aud === PROJECT_ID && claims.iss === ISSUER;
    const account = isOurs ? state.accounts.get(claims.sub) : undefined;
    if (!account) return { problem: "INVALID_TOKEN" };
    const isOld = Number(claims.jti ?? 0) < (mustBeFresh ? account.validFromToken : account.sessionsFromToken);
    return isOld || claims.exp <= Date.now() / 1000 ? { problem: "TOKEN_EXPIRED" } : { account };
  } catch {
    return { problem: "INVALID_TOKEN" };
  }
}

/** Also signs the account out on all devices. */
export function changePassword(state: State, account: Account, password: string): void {
  account.password = password;
  account.sessionsFromToken = account.validFromToken = state.tokenCount + 1;
}

/** Makes the account's tokens invalid without signing it out: the client has to fetch a new one. */
export const expireTokens = (state: State, account: Account) => {
  account.validFromToken = state.tokenCount + 1;
};
