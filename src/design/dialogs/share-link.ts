import { t } from "@/i18n";
import { shareText } from "@/platform/links/share-text";
import { logger } from "@/utils/logger";

import { showAlert } from "./show-alert";

/** Opens the system's share dialog for a link. Where there is none, the link is copied, and a notice says so. */
export function shareLink(url: string): void {
  shareText(url).then(
    (outcome) => {
      if (outcome === "shared") return;
      const [title = "", message] = t("project.share.linkCopied", { url }).split("\n");
      showAlert({ title, message });
    },
    (failure: unknown) => logger.warn({ failure: String(failure) }, "WARN/SHARING/LINK_NOT_SHARED"),
  );
}
