/*
 * Opens the system's pickers, checks the result against the open chat and stages what is accepted.
 * Photos take an extra precaution: a stored flag is set while their picker is open, and if it is
 * still set when the module loads, the first mounted hook fetches the photos picked back then.
 * Those go through the same checks and staging as a fresh pick.
 */
import { useEffect, useEffectEvent } from "react";
import * as v from "valibot";

import { describeError } from "@/api/errors";
import { useChatSession } from "@/chat/store/chat-provider";
import { showAlert, type AlertContent } from "@/design/dialogs/show-alert";
import {
  photosPickedBeforeRestart,
  pickFiles,
  pickPhotos,
  type PickedFile,
  type PickedPhoto,
} from "@/platform/media/pickers";
import { randomUUID } from "@/platform/device/random-uuid";
import { analytics } from "@/utils/analytics";
import { hapticFail } from "@/utils/haptics";
import { logger } from "@/utils/logger";
import { accountStore, resetOnSignOut } from "@/utils/stores";

import { attachmentUseOf, checkPicks } from "./check-picks";

/** Stored, since Android may end the app while a picker is open. The next start then asks for the picked photos. */
const usePhotoPicker = accountStore<{ isOpen: boolean }>()(() => ({ isOpen: false }), {
  name: "photo-picker",
  kept: { isOpen: v.boolean() },
});

/**
 * Read once at load, before a picker of this run can set the flag, so it tells only of the
 * previous run.
 */
let wasLeftOpen = usePhotoPicker.getState().isOpen;
// The next user doesn't get the photos of this one.
resetOnSignOut(() => (wasLeftOpen = false));

async function pickPhotosRecoverably(): Promise<PickedPhoto[]> {
  usePhotoPicker.setState({ isOpen: true });
  try {
    return await pickPhotos();
  } finally {
    // Also runs when the picker fails, so the flag stays set only if the app ends in between.
    usePhotoPicker.setState({ isOpen: false });
  }
}

export function showRefusal(refusal: AlertContent): void {
  hapticFail();
  showAlert(refusal);
}

/** Opens the system's pickers and stages what may join the prompt of the open chat. */
export function usePickers() {
  const chat = useChatSession();

  async function pick<Picked extends PickedFile>(
    source: "files" | "photos",
    open: () => Promise<Picked[]>,
    stage: (accepted: Picked[]) => void,
  ) {
    try {
      const picks = await open();
      if (picks.length === 0) return;
      // Read after the await, since the chat may have changed while the picker was open.
      const { accepted, refusal } = checkPicks(picks, attachmentUseOf(chat));
      if (refusal) showRefusal(refusal);
      // A mixed batch gets here with both a refusal and accepted files: the user is told of the
      // first kind, and the second is staged.
      if (accepted.length === 0) return;
      analytics.track({ name: "add_attachment", parameters: { count: accepted.length, source } });
      stage(accepted);
    } catch (failure) {
      logger.error(failure, "ERROR/ATTACHMENTS/PICK_FAILED", { source });
      showRefusal({ title: describeError(failure) });
    }
  }

  const addPhotos = (open: () => Promise<PickedPhoto[]>) =>
    pick("photos", open, (photos) =>
      chat.staged
        .getState()
        .addPending(
          photos.map(({ name, size, ...photo }) => ({ ...photo, id: randomUUID(), fileName: name, fileSize: size })),
        ),
    );

  // An effect event sees the current chat without being a dependency, so the effect below can run
  // on mount alone.
  const recoverPhotos = useEffectEvent(() => {
    if (!wasLeftOpen) return;
    // Cleared before the asynchronous work starts, or a second hook that mounts meanwhile would
    // ask for the same photos.
    wasLeftOpen = false;
    usePhotoPicker.setState({ isOpen: false });
    void addPhotos(photosPickedBeforeRestart);
  });
  useEffect(() => recoverPhotos(), []);

  return {
    openFiles: () => pick("files", pickFiles, (documents) => chat.staged.getState().addFiles(documents)),
    openPhotos: () => addPhotos(pickPhotosRecoverably),
  };
}
