import { t } from "@/i18n";
import { untilSignOut } from "@/utils/stores";

import { describeError, UserFacingError } from "../errors";

/** The error codes of the sign-in service, and the keys of their texts. */
const AUTH_ERROR_KEYS = {
  "auth/invalid-credential": "invalidCredential",
  "auth/wrong-password": "wrongPassword",
  "auth/user-not-found": "userNotFound",
  "auth/invalid-email": "invalidEmail",
  "auth/email-already-in-use": "emailAlreadyInUse",
  "auth/weak-password": "weakPassword",
  "auth/too-many-requests": "tooManyRequests",
  "auth/network-request-failed": "networkRequestFailed",
  "auth/user-disabled": "userDisabled",
  "auth/account-exists-with-different-credential": "accountExistsWithDifferentCredential",
  "auth/requires-recent-login": "requiresRecentLogin",
} as const;

type KnownCode = keyof typeof AUTH_ERROR_KEYS;

export function authErrorCode(failure: unknown): string | undefined {
  const code = typeof failure === "object" && failure !== null && "code" in failure ? failure.code : undefined;
  return typeof code === "string" && code.startsWith("auth/") ? code : undefined;
}

/** The password was changed on another device, or the account was deleted. The SDK has signed the user out already. */
export const SESSION_ENDED = "auth/user-token-expired";

/** The text to show for an error of the sign-in service or any other error during a sign-in. */
export function messageFor(failure: unknown): string {
  const code = authErrorCode(failure);
  if (code === undefined) return describeError(failure);
  if (code === SESSION_ENDED) return t("errors.sessionExpired");
  return t(`auth.errors.${code in AUTH_ERROR_KEYS ? AUTH_ERROR_KEYS[code as KnownCode] : "unknown"}`);
}

/** Runs a screen's action. Any error becomes one whose message can be shown to the user. */
export async function withUserText<Result>(work: () => Promise<Result>): Promise<Result> {
  try {
    return await untilSignOut(work());
  } catch (failure) {
    throw new UserFacingError(messageFor(failure));
  }
}
