/*
 * Shows the camera's picture, or a message while access is unknown or refused. Access is read from
 * the store behind `useCameraAccess` and refreshed when the app comes to the front, while the
 * preview's ref, the facing and the flash come from the `Camera` object. That ref is how
 * `takePhoto` reaches the preview drawn here.
 */
import { Suspense, useEffect } from "react";
import { Pressable, View } from "react-native";

import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { watchAppInFront } from "@/platform/device/app-in-front";
import { openAppSettings } from "@/platform/links/app-settings";
import { lazyView } from "@/utils/lazy-view";

import { PANEL_CONTENT, type PanelLayout } from "../panel/panel-layout";
import { refreshCameraAccess, useCameraAccess } from "./camera-access";
import type { Camera } from "./use-camera";

/**
 * The button is drawn only if there is an `action`, which takes a known refusal and a way to open
 * the settings.
 */
type PlaceholderProps = { message: string; action?: { label: string; onPress: () => void } };

/** Shown instead of the camera's picture, with the reason. */
function Placeholder({ message, action }: PlaceholderProps) {
  return (
    <View className="flex-1 items-center justify-center gap-4 px-12">
      <Text variant="subhead" className="text-center text-[#777777]">
        {message}
      </Text>
      {action && (
        <Pressable
          role="button"
          className="rounded-full bg-[#056DE7] px-5 py-2.5 active:opacity-70"
          onPress={action.onPress}
        >
          <Text variant="subhead" weight="semibold" tone="on-fill">
            {action.label}
          </Text>
        </Pressable>
      )}
    </View>
  );
}

/**
 * Loaded on first use; the `Suspense` below has no fallback, so the black ground shows meanwhile.
 */
const CameraPreview = lazyView(async () => (await import("@/platform/media/camera-preview")).CameraPreview);

type CameraViewProps = {
  camera: Camera;
  layout: PanelLayout;
  /** The photo that was taken covers the preview, and flies from here into the composer. */
  isPhotoLeaving: boolean;
};

const JPEG_QUALITY = 0.85;

/** The camera's picture, or the reason why there is none. */
export function CameraView({ camera, layout, isPhotoLeaving }: CameraViewProps) {
  const t = useText();
  // Null or undefined counts as not yet known and shows the waiting text; only a known answer
  // without `granted` shows that access is off.
  const access = useCameraAccess((known) => known.access);
  const { preview, facing, flash } = camera;
  const frame = { width: layout.cameraWidth, height: layout.cameraHeight };
  // What `watchAppInFront` returns becomes the effect's cleanup, so the watch ends with the view.
  // Leaving the front does nothing; coming back refreshes, as the user may have just changed the
  // setting.
  useEffect(() => watchAppInFront((isInFront) => void (isInFront && refreshCameraAccess())), []);

  // A leaving photo makes the preview transparent instead of unmounting it, so the camera need not
  // start again and its ref stays filled. The black ground has to go at the same time.
  return (
    <View className={isPhotoLeaving ? undefined : "bg-black"} style={[PANEL_CONTENT, frame]}>
      {access?.granted ? (
        <View className="flex-1" style={{ opacity: isPhotoLeaving ? 0 : 1 }}>
          <Suspense>
            <CameraPreview ref={preview} facing={facing} flash={flash} quality={JPEG_QUALITY} />
          </Suspense>
        </View>
      ) : (
        <Placeholder
          message={t(access ? "attachments.camera.accessOff" : "attachments.camera.waitingForAccess")}
          action={
            access && openAppSettings ? { label: t("attachments.openSettings"), onPress: openAppSettings } : undefined
          }
        />
      )}
    </View>
  );
}
