import { t } from "@/i18n";
import { APP_VERSION_WITH_BUILD, SUPPORT_EMAIL } from "@/platform/settings";
import { systemName } from "@/platform/device/system-name";

/** Opens a mail to the support that names the app's version and the system below a line. */
export function getSupportUrl(): string {
  const details = t("account.support.details", { version: APP_VERSION_WITH_BUILD, platform: systemName() });
  const subject = encodeURIComponent(t("account.support.subject"));
  const body = encodeURIComponent(`\n\n----------\n${details}`);
  return `mailto:${SUPPORT_EMAIL}?subject=${subject}&body=${body}`;
}
