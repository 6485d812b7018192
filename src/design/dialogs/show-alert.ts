import { t } from "@/i18n";
import { openAlert, type AlertButton } from "@/platform/device/alert";

/** Up to three buttons: more than that no phone shows. */
export type AlertContent = { title: string; message?: string; buttons?: readonly AlertButton[] };

/** The system's own dialog. Its "OK" would be English on every phone. */
export const showAlert = ({ buttons = [{ label: t("common.ok") }], ...content }: AlertContent): void =>
  openAlert({ ...content, buttons });
