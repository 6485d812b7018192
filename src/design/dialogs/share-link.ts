import { t } from "@/i18n";
import { showAlert } from "./show-alert";
import { shareText } from "@/platform/links/share-text";
import { logger } from "@/utils/logger";

/** Hands a link to another app. Where nothing takes it, it is copied, and the user is told. */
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
