/*
 * Holds the camera's settings and takes its photos. A photo passes the attachment limit first,
 * then the preview's own `takePicture`, and ends as a pending image handed to `onPhoto`.
 */
import { useRef, useState, type RefObject } from "react";

import type { PendingImage } from "@/chat/staged/staged-items";
import { useChatSession } from "@/chat/store/chat-provider";
import type { CameraHandle } from "@/platform/media/camera-preview";
import { analytics } from "@/utils/analytics";
import { hapticSelect, hapticTap } from "@/utils/haptics";

import { attachmentUseOf, batchLimitMessage } from "../picking/check-picks";
import { showRefusal } from "../picking/use-pickers";

export type Camera = {
  /**
   * Null until a preview is mounted with it; a photo asked for before then comes to nothing.
   */
  preview: RefObject<CameraHandle | null>;
  facing: "back" | "front";
  flash: "off" | "on";
  takePhoto: () => void;
  flip: () => void;
  toggleFlash: () => void;
};

/** The address of the new file is the photo's id: no two photos share one. */
const takenPhoto = (uri: string): PendingImage => ({
  id: uri,
  uri,
  fileName: `capture-${Date.now()}.jpg`,
  fileSize: 0,
  mimeType: "image/jpeg",
  width: 0,
  height: 0,
});

export function useCamera(isPanelOpen: () => boolean, onPhoto: (photo: PendingImage) => void): Camera {
  const chat = useChatSession();
  const preview = useRef<CameraHandle>(null);
  // A ref, not state, because a second tap can come before the next render and must already see
  // it.
  const isTaking = useRef(false);
  const [facing, setFacing] = useState<"back" | "front">("back");
  const [flash, setFlash] = useState<"off" | "on">("off");

  async function take() {
    // Checked before the picture is taken, counting it as one file and one image, so a full batch
    // is refused without using the camera.
    const limit = batchLimitMessage({ files: 1, images: 1 }, attachmentUseOf(chat));
    if (limit) return showRefusal({ title: limit });
    const uri = await preview.current?.takePicture();
    if (!uri) return;
    hapticTap();
    analytics.track({ name: "add_attachment", parameters: { count: 1, source: "camera" } });
    onPhoto(takenPhoto(uri));
  }

  return {
    preview,
    facing,
    flash,
    takePhoto() {
      if (isTaking.current || !isPanelOpen()) return;
      isTaking.current = true;
      // `finally` frees the shutter after a refusal, a missing picture or an error too; otherwise
      // one failure would block it for good.
      void take().finally(() => {
        isTaking.current = false;
      });
    },
    flip() {
      hapticSelect();
      setFacing(facing === "back" ? "front" : "back");
    },
    toggleFlash() {
      hapticSelect();
      setFlash(flash === "off" ? "on" : "off");
    },
  };
}
