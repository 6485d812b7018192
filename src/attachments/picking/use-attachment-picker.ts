/*
 * Runs a system picker, checks what was picked against the open chat and stages what is accepted.
 * Files and photos share the same path through pick and differ in the picker they open and in how
 * they are staged. Refusals and failures both end in a haptic and an alert.
 */
import { describeError } from "@/api/errors";
import { useChatSession } from "@/chat/store/chat-provider";
import { showAlert, type AlertContent } from "@/platform/alert";
import { pickFiles, pickPhotos, type PickedFile } from "@/platform/pickers";
import { randomUUID } from "@/platform/random-uuid";
import { analytics } from "@/utils/analytics";
import { hapticFail } from "@/utils/haptics";
import { logger } from "@/utils/logger";

import { checkPicks, roomIn } from "./check-picks";

export function refuse(refusal: AlertContent): void {
  hapticFail();
  showAlert(refusal);
}

/** Opens the system's pickers and stages what may join the prompt of the open chat. */
export function useAttachmentPicker() {
  const chat = useChatSession();

  async function pick<Pick extends PickedFile>(
    source: "files" | "photos",
    open: () => Promise<Pick[]>,
    stage: (accepted: Pick[]) => void,
  ) {
    try {
      const picks = await open();
      // An empty result ends quietly, with no alert and no analytics event.
      if (picks.length === 0) return;
      // The room is worked out after the await, so what the chat gained while the picker was open
      // is included.
      const { accepted, refusal } = checkPicks(picks, roomIn(chat));
      // A refusal doesn't end the run: the accepted part of a mixed batch is still staged.
      if (refusal) refuse(refusal);
      if (accepted.length === 0) return;
      analytics.track({ name: "add_attachment", parameters: { count: accepted.length, source } });
      stage(accepted);
    } catch (failure) {
      logger.error(failure, "ERROR/ATTACHMENTS/PICK_FAILED", { source });
      refuse({ title: describeError(failure) });
    }
  }

  return {
    openFiles: () => pick("files", pickFiles, (documents) => chat.staged.getState().addFiles(documents)),
    openPhotos: () =>
      pick("photos", pickPhotos, (photos) =>
        chat.staged
          .getState()
          .addPending(
            photos.map(({ name, size, ...photo }) => ({ ...photo, id: randomUUID(), fileName: name, fileSize: size })),
          ),
      ),
  };
}
