import { t } from "@/i18n";
import { openAlert, type AlertButton } from "@/platform/device/alert";

/** With up to three buttons: Android shows no more. */
export type AlertContent = { title: string; message?: string; buttons?: readonly AlertButton[] };

/** Opens the system's dialog. Its default button would say "OK" in English, so it gets one in the app's language. */
export const showAlert = ({ buttons = [{ label: t("common.ok") }], ...content }: AlertContent): void =>
  openAlert({ ...content, buttons });
