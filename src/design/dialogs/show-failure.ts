import { describeError, hasStatus } from "@/api/errors";
import { t, type TextKey } from "@/i18n";

import { showAlert } from "./show-alert";

/** Why a change failed. A refusal by the server that gives no reason gets a text of its own. */
export function describeRefusal(failure: unknown): string {
  const reason = describeError(failure);
  return hasStatus(failure, 403) && reason === t("errors.generic") ? t("drawer.actionRefused") : reason;
}

/** Opens an alert that says what failed, and why. */
export function showFailure(title: TextKey, failure: unknown): void {
  showAlert({ title: t(title), message: describeRefusal(failure) });
}
