import { t } from "@/i18n";
import { showAlert } from "@/platform/alert";
import { shareText } from "@/platform/share-text";

const warn = (failure: unknown) => console.warn("The link could not be shared", failure);

/** Hands a link to another app. Where nothing takes it, it is copied, and the user is told. */
export function shareLink(url: string, onFailure: (failure: unknown) => void = warn): void {
  shareText(url).then((outcome) => {
    if (outcome === "shared") return;
    const [title = "", message] = t("project.share.linkCopied", { url }).split("\n");
    showAlert({ title, message });
  }, onFailure);
}
