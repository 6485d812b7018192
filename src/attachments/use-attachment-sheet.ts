import { useRef, useState, type RefObject } from "react";

import type { PendingImage } from "@/chat/staged/staged-items";
import { useChatSession } from "@/chat/store/chat-provider";
import type { CameraAccess } from "@/platform/camera-access";
import type { CameraHandle } from "@/platform/camera-preview";
import { analytics } from "@/utils/analytics";
import { hapticSelect, hapticTap } from "@/utils/haptics";

import { useCameraAccess } from "./camera/camera-access";
import { useAttachmentFlights } from "./flights/use-attachment-flights";
import { PANEL_RADIUS } from "./panel-sizes";
import { batchLimitMessage, roomIn } from "./picking/check-picks";
import { refuse } from "./picking/use-attachment-picker";
import { type ComposerMetrics, useSheetGeometry, type SheetGeometry } from "./sheet/sheet-geometry";
import { useAttachmentPanel, type AttachmentPanelState, type LeaveAction } from "./sheet/use-attachment-panel";

type Flights = Omit<ReturnType<typeof useAttachmentFlights>, "attachAndLeave">;

/** What the composer and the sheet's views draw. */
export type AttachmentSheetState = {
  panel: AttachmentPanelState;
  /** Photos that haven't landed in the strip yet. */
  pendingIds: readonly string[];
  cameraPermission: CameraAccess | null;
  cameraRef: RefObject<CameraHandle | null>;
  facing: "back" | "front";
  flash: "off" | "on";
  capturePhoto: () => void;
  flipCamera: () => void;
  toggleFlash: () => void;
} & SheetGeometry &
  Flights;

/** The address of the new file is the photo's id: no two photos share one. */
export const captureToPendingImage = (uri: string): PendingImage => ({
  id: uri,
  uri,
  fileName: `capture-${Date.now()}.jpg`,
  fileSize: 0,
  mimeType: "image/jpeg",
  width: 0,
  height: 0,
});

export function useAttachmentSheet(
  metrics: ComposerMetrics,
  onLeaveFor: (action: LeaveAction) => void,
): AttachmentSheetState {
  const chat = useChatSession();
  const cameraPermission = useCameraAccess(({ access }) => access);
  const cameraRef = useRef<CameraHandle>(null);
  const isCapturing = useRef(false);
  const [facing, setFacing] = useState<"back" | "front">("back");
  const [flash, setFlash] = useState<"off" | "on">("off");

  const panel = useAttachmentPanel(onLeaveFor);
  const { attachAndLeave, ...flights } = useAttachmentFlights({
    collapsePanel: panel.collapseForLeave,
    resetPanel: panel.resetAfterLeave,
  });
  const geometry = useSheetGeometry(metrics, flights.strip);

  async function takePhoto() {
    const limit = batchLimitMessage({ files: 1, images: 1 }, roomIn(chat));
    if (limit) return refuse({ title: limit });
    const uri = await cameraRef.current?.takePicture();
    if (!uri) return;
    hapticTap();
    analytics.track({ name: "add_attachment", parameters: { count: 1, source: "camera" } });
    const { sheetLeft, gridTop, gridWidth, gridHeight } = geometry;
    const flight = {
      photo: { id: uri },
      slot: chat.staged.getState().images.length,
      from: { x: sheetLeft, y: gridTop.get(), w: gridWidth, h: gridHeight },
      fromRadius: PANEL_RADIUS,
    };
    attachAndLeave([flight], [captureToPendingImage(uri)]);
  }

  function capturePhoto() {
    if (isCapturing.current || !panel.isOpen()) return;
    isCapturing.current = true;
    void takePhoto().finally(() => {
      isCapturing.current = false;
    });
  }

  function flipCamera() {
    hapticSelect();
    setFacing(facing === "back" ? "front" : "back");
  }

  function toggleFlash() {
    hapticSelect();
    setFlash(flash === "off" ? "on" : "off");
  }

  return {
    ...geometry,
    ...flights,
    panel,
    pendingIds: flights.flights.map(({ photo }) => photo.id),
    cameraPermission,
    cameraRef,
    facing,
    flash,
    capturePhoto,
    flipCamera,
    toggleFlash,
  };
}
