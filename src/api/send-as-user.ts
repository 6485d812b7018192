import { getAppCheckToken } from "@/platform/kits/app-check";
import { sendRequest } from "@/platform/device/send-request";
import { ZEPHAL_VERSION } from "@/platform/settings";
import { logger } from "@/utils/logger";
import { currentAccount } from "@/utils/stores";

import { SessionExpiredError } from "./errors";
import { authService } from "./session/auth-service";
import { withTimeLimit } from "./time-limit";

/** Gives a check for after each wait: it fails once the account of now has been signed out. */
export function holdAccount(): () => void {
  const owner = currentAccount();
  return () => {
    if (currentAccount() !== owner) throw new SessionExpiredError();
  };
}

type UserRequest = Omit<RequestInit, "headers"> & {
  /** Made for each sending, since one that is sent again comes later. */
  headers: () => Record<string, string>;
};

/**
 * `fetch` in the name of the signed-in user. The request belongs to that user: it isn't sent, sent again or answered
 * once somebody else may have taken the place.
 */
export async function sendAsUser(
  url: string,
  { headers, ...request }: UserRequest,
  checkAccount = holdAccount(),
): Promise<Response> {
  async function send(refusedToken?: string): Promise<Response> {
    checkAccount();
    const token = await authService.getIdToken(refusedToken);
    checkAccount();
    if (token === null) throw new SessionExpiredError();
    const proof = await getAppCheckHeaders();
    checkAccount();
    const response = await sendRequest(url, {
      ...request,
      cache: "no-store",
      headers: { ...headers(), Authorization: `Bearer ${token}`, "x-zephal-version": ZEPHAL_VERSION, ...proof },
    });
    checkAccount();
    // A token may expire on its way: once more with a new one.
    return response.status === 401 && refusedToken === undefined ? send(token) : response;
  }
  return send();
}

/** The client's `fetch`. It reads the response to its end, so that the limit and the account hold for all of it. */
export function sendWithin(limit?: number): typeof fetch {
  return (input, init) => {
    const request = new Request(input, init);
    const checkAccount = holdAccount();
    async function send(signal: AbortSignal, onBegun: () => void): Promise<Response> {
      const { url, method } = request;
      const body = (await request.text()) || undefined;
      const headers = () => Object.fromEntries(request.headers.entries());
      const response = await sendAsUser(url, { method, headers, body, signal }, checkAccount);
      if (response.ok) onBegun();
      const text = await response.text();
      checkAccount();
      return new Response(text || null, response);
    }
    return withTimeLimit(send, request.signal, limit);
  };
}

/** Options of a request that the server works on for long before it responds. */
export const LONG_WORK = { fetch: sendWithin(5 * 60_000) };

const PROOF_LIMIT_MS = 3000;
let proof: Promise<string | null> | undefined;

/** All requests share one question: while it hangs, only the first of them wait for it. */
function getProof(): Promise<string | null> {
  if (!proof) {
    const token = getAppCheckToken();
    proof = withTimeLimit(() => token, undefined, PROOF_LIMIT_MS);
    const forget = () => (proof = undefined);
    token.then(forget, forget);
  }
  return proof;
}

/** Proves that the genuine app asks. A request goes out without it when no proof can be had. */
export async function getAppCheckHeaders(): Promise<Record<string, string>> {
  try {
    const token = await getProof();
    return token === null ? {} : { "X-Firebase-AppCheck": token };
  } catch (error) {
    logger.warn({ error: String(error) }, "WARN/API/APP_CHECK_TOKEN_UNAVAILABLE");
    return {};
  }
}
