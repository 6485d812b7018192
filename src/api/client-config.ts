import { getAppCheckToken } from "@/platform/app-check";
import { logger } from "@/utils/logger";

import { getVexorBaseUrl } from "./addresses";
import { SessionExpiredError } from "./errors";
import type { CreateClientConfig } from "./generated/client.gen";
import { authService } from "./session/auth-service";

export const createClientConfig: CreateClientConfig = (config) => ({
  ...config,
  auth: () => getIdToken(),
  baseUrl: getVexorBaseUrl(),
  // A page in the place of an answer, as some networks send it, has to fail.
  parseAs: "json",
});

/** The signed-in user's ID token, newly issued if forced. */
export async function getIdToken(forceRefresh = false): Promise<string> {
  const token = await authService.getIdToken(forceRefresh);
  if (token === null) throw new SessionExpiredError();
  return token;
}

/** Proves that the genuine app asks. A request goes out without it when no proof can be had. */
export async function getAppCheckHeaders(): Promise<Record<string, string>> {
  try {
    const token = await getAppCheckToken();
    return token === null ? {} : { "X-Firebase-AppCheck": token };
  } catch (error) {
    logger.warn({ error: String(error) }, "WARN/API/APP_CHECK_TOKEN_UNAVAILABLE");
    return {};
  }
}
