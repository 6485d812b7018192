import { describeError, ServiceError } from "@/api/errors";
import { t } from "@/i18n";

/** Why a change was not made. A refusal without a reason of its own, as for a role that has changed, is told as one. */
export function describeRefusal(failure: unknown): string {
  const reason = describeError(failure);
  const isForbidden = failure instanceof ServiceError && failure.status === 403;
  return isForbidden && reason === t("errors.generic") ? t("drawer.actionRefused") : reason;
}
