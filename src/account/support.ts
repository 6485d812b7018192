import { t } from "@/i18n";
import { APP_VERSION_WITH_BUILD, SUPPORT_EMAIL } from "@/platform/settings";
import { systemName } from "@/platform/device/system-name";

/** A link to write a mail to the support, with the versions of the app and the system at its end. */
export function getSupportUrl(): string {
  const details = t("account.support.details", { version: APP_VERSION_WITH_BUILD, platform: systemName() });
  const subject = encodeURIComponent(t("account.support.subject"));
  const body = encodeURIComponent(`\n\n----------\n${details}`);
  return `mailto:${SUPPORT_EMAIL}?subject=${subject}&body=${body}`;
}
