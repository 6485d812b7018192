import { getAppCheckToken } from "@/platform/kits/app-check";
import { sendRequest } from "@/platform/device/send-request";
import { ZEPHAL_VERSION } from "@/platform/settings";
import { logger } from "@/utils/logger";
import { currentAccount } from "@/utils/stores";

import { authService } from "./auth/auth-service";
import { BrokenResponseError, SessionExpiredError } from "./errors";
import { withTimeLimit } from "./time-limit";

/** Returns a function that throws once the current user has signed out. Call it after each wait. */
export function createAccountCheck(): () => void {
  const owner = currentAccount();
  return () => {
    if (currentAccount() !== owner) throw new SessionExpiredError();
  };
}

type UserRequest = Omit<RequestInit, "headers"> & {
  /** A function, because a request that is sent a second time needs a new timestamp. */
  headers: () => Record<string, string>;
};

/**
 * `fetch` with the signed-in user's token. Rejects once that user has signed out, so that neither the request nor its
 * response ends up with the next user.
 */
export async function sendAsUser(
  url: string,
  { headers, ...request }: UserRequest,
  checkAccount = createAccountCheck(),
): Promise<Response> {
  async function send(refusedToken?: string): Promise<Response> {
    checkAccount();
    const token = await authService.getIdToken(refusedToken);
    checkAccount();
    if (token === null) throw new SessionExpiredError();
    const appCheckHeaders = await getAppCheckHeaders();
    checkAccount();
    const response = await sendRequest(url, {
      ...request,
      cache: "no-store",
      headers: {
        ...headers(),
        Authorization: `Bearer ${token}`,
        "x-zephal-version": ZEPHAL_VERSION,
        ...appCheckHeaders,
      },
    });
    checkAccount();
    // The token may have expired on the way, so the request is sent once more with a new one.
    return response.status === 401 && refusedToken === undefined ? send(token) : response;
  }
  return send();
}

/**
 * A `fetch` for the generated client, with the user's token and a time limit. It reads the whole response, so that the
 * limit and the check of the account cover all of it.
 */
export function createFetch(limit?: number): typeof fetch {
  return (input, init) => {
    const request = new Request(input, init);
    const checkAccount = createAccountCheck();
    async function send(signal: AbortSignal, onBegun: () => void): Promise<Response> {
      const { url, method } = request;
      const body = (await request.text()) || undefined;
      const headers = () => Object.fromEntries(request.headers.entries());
      const response = await sendAsUser(url, { method, headers, body, signal }, checkAccount);
      if (response.ok) onBegun();
      const text = await response.text().catch((failure: unknown) => {
        throw signal.aborted ? failure : new BrokenResponseError(failure);
      });
      checkAccount();
      return new Response(text || null, response);
    }
    return withTimeLimit(send, request.signal, limit);
  };
}

/** Options of a request whose response takes the server long. */
export const LONG_REQUEST = { fetch: createFetch(5 * 60_000) };

const APP_CHECK_LIMIT_MS = 3000;
let appCheckToken: Promise<string | null> | undefined;

/**
 * All requests at the same time share one token request. If it hangs, only the first of them wait until the limit:
 * later ones find it timed out.
 */
function getSharedAppCheckToken(): Promise<string | null> {
  if (!appCheckToken) {
    const token = getAppCheckToken();
    appCheckToken = withTimeLimit(() => token, undefined, APP_CHECK_LIMIT_MS);
    const forget = () => (appCheckToken = undefined);
    token.then(forget, forget);
  }
  return appCheckToken;
}

/** Proves to the server that the request comes from the genuine app. Empty if no token can be had. */
export async function getAppCheckHeaders(): Promise<Record<string, string>> {
  try {
    const token = await getSharedAppCheckToken();
    return token === null ? {} : { "X-Firebase-AppCheck": token };
  } catch (error) {
    logger.warn({ error: String(error) }, "WARN/API/APP_CHECK_TOKEN_UNAVAILABLE");
    return {};
  }
}
