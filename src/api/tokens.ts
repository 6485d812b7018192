import { getAppCheckToken } from "@/platform/app-check";
import { logger } from "@/utils/logger";

import { SessionExpiredError } from "./errors";
import { authService } from "./session/auth-service";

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
