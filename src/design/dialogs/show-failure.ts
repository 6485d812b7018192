import { describeError } from "@/api/errors";
import { t, type TextKey } from "@/i18n";
import { showAlert } from "@/platform/alert";

/** Tells what could not be done, and why. */
export function showFailure(title: TextKey, failure: unknown): void {
  showAlert({ title: t(title), message: describeError(failure) });
}
