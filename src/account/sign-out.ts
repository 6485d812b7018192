import { useAuth } from "@/api/session";
import { logger } from "@/utils/logger";

/** Nobody waits for the end: the login screen takes the place of everything then. */
export function startSignOut(): void {
  useAuth
    .getState()
    .signOut()
    .catch((failure: unknown) => logger.error(failure, "ERROR/AUTH/SIGN_OUT_FAILED"));
}
