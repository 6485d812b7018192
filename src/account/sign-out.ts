import { useAuth } from "@/api/session";
import { logger } from "@/utils/logger";

/** Signs the user out, after which the app shows the login screen. Never rejects. */
export async function startSignOut(): Promise<void> {
  await useAuth
    .getState()
    .signOut()
    .catch((failure: unknown) => logger.error(failure, "ERROR/AUTH/SIGN_OUT_FAILED"));
}
