import { describeError, ServiceError } from "@/api/errors";
import { t, type TextKey } from "@/i18n";
import { showAlert } from "./show-alert";

/** Why a change was not made. A refusal without a reason of its own, as for a role that has changed, is told as one. */
export function describeRefusal(failure: unknown): string {
  const reason = describeError(failure);
  const isForbidden = failure instanceof ServiceError && failure.status === 403;
  return isForbidden && reason === t("errors.generic") ? t("drawer.actionRefused") : reason;
}

/** Tells what could not be done, and why. */
export function showFailure(title: TextKey, failure: unknown): void {
  showAlert({ title: t(title), message: describeRefusal(failure) });
}
