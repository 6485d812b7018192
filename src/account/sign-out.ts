import { TimeoutError } from "@/api/errors";
import { useAuth } from "@/api/session";
import { showFailure } from "@/design/dialogs/show-failure";
import { logger } from "@/utils/logger";

/** Signs the user out, after which the app shows the login screen. Never rejects. */
export async function startSignOut(): Promise<void> {
  await useAuth
    .getState()
    .signOut()
    .catch((failure: unknown) => {
      if (failure instanceof TimeoutError) showFailure("drawer.chatActionFailed.delete", failure);
      else logger.error(failure, "ERROR/AUTH/SIGN_OUT_FAILED");
    });
}
