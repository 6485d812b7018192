import { useAuth } from "@/api/session";
import { logger } from "@/utils/logger";

/** The login screen takes the place of everything in the end. */
export async function startSignOut(): Promise<void> {
  await useAuth
    .getState()
    .signOut()
    .catch((failure: unknown) => logger.error(failure, "ERROR/AUTH/SIGN_OUT_FAILED"));
}
