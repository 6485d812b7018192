/*
 * Lets a view save or share its image or video, and tells it which of the two is under way. Both
 * actions go through one runner that refuses a second start, sets the status, awaits the work and
 * sets the status the work returns. Failures end in a log entry and an alert, so the view has only
 * the status to handle.
 */
import { useEffect, useRef, useState } from "react";

import { showAlert } from "@/design/dialogs/show-alert";
import { t, type TextKey } from "@/i18n";
import { saveMedia, shareMedia, type MediaFile } from "@/platform/media/media-file";
import { analytics } from "@/utils/analytics";
import { hapticSuccess } from "@/utils/haptics";
import { logger } from "@/utils/logger";

import type { MediaKind } from "./media-size";

export type MediaStatus = "idle" | "saving" | "saved" | "sharing";

const SAVED_MS = 1600;

/**
 * The analytics event and message keys that differ between the two kinds of media.
 */
const KINDS = {
  image: {
    event: "download_markdown_image",
    noAccess: "chat.imageViewer.photosAccessMessage",
    saveFailed: "chat.imageViewer.saveFailed",
    shareFailed: "chat.imageViewer.shareFailed",
  },
  video: {
    event: "download_markdown_video",
    noAccess: "composer.video.saveVideoAccess",
    saveFailed: "composer.video.saveVideoFailed",
    shareFailed: "composer.video.shareVideoFailed",
  },
} as const;

const showFailure = (title: TextKey) => showAlert({ title: t(title), message: t("common.pleaseTryAgain") });

/** Shows a notice when it fails. */
async function saveFile(file: MediaFile, kind: MediaKind): Promise<boolean> {
  try {
    // A false result is a refusal of access and not an error: it gets its own message and no log
    // entry.
    const isAllowed = await saveMedia(file);
    if (isAllowed) hapticSuccess();
    else showAlert({ title: t("chat.imageViewer.photosAccessTitle"), message: t(KINDS[kind].noAccess) });
    return isAllowed;
  } catch (failure) {
    logger.error(failure, "ERROR/CHAT/SAVE_MEDIA_FAILED", { kind });
    showFailure(KINDS[kind].saveFailed);
    return false;
  }
}

async function shareFile(file: MediaFile, kind: MediaKind): Promise<void> {
  try {
    const outcome = await shareMedia(file);
    // Only copying is confirmed here; other outcomes pass without a notice.
    if (outcome === "copied") showAlert({ title: t("common.copied") });
  } catch (failure) {
    logger.error(failure, "ERROR/CHAT/SHARE_MEDIA_FAILED", { kind });
    showFailure(KINDS[kind].shareFailed);
  }
}

/** Saves and shares what one view shows, one thing at a time. */
export function useMediaActions(kind: MediaKind) {
  const [status, setStatus] = useState<MediaStatus>("idle");
  // A ref changes at once, while the status reaches the handlers only with the next render.
  const isBusy = useRef(false);

  useEffect(() => {
    if (status !== "saved") return;
    const timer = setTimeout(() => setStatus("idle"), SAVED_MS);
    // A new action can start while "saved" still shows. The cleanup then stops the old timer,
    // which would otherwise set the new "saving" or "sharing" back to "idle".
    return () => clearTimeout(timer);
  }, [status]);

  /** The second of two quick presses comes before the status is drawn. */
  async function run(during: MediaStatus, work: () => Promise<MediaStatus>) {
    if (isBusy.current) return;
    isBusy.current = true;
    setStatus(during);
    // The work must not reject, or the ref would stay true and later presses would be ignored.
    // That is why saveFile and shareFile catch failures and return normally.
    const after = await work();
    isBusy.current = false;
    setStatus(after);
  }

  return {
    status,
    isBusy: status === "saving" || status === "sharing",
    save: (file: MediaFile) =>
      run("saving", async () => {
        analytics.track({ name: KINDS[kind].event });
        return (await saveFile(file, kind)) ? "saved" : "idle";
      }),
    share: (file: MediaFile) =>
      run("sharing", async () => {
        await shareFile(file, kind);
        return "idle";
      }),
  };
}
