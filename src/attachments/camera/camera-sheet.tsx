/*
 * Shows the live camera preview once access is granted, and otherwise a message in its place. The
 * access state comes in as a prop; this code only asks for it to be refreshed when the app becomes
 * active again. While a photo is lifting, the preview stays mounted but turns invisible.
 */
import { Suspense, useEffect, type Ref } from "react";
import { Pressable, View, AppState } from "react-native";

import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { openAppSettings } from "@/platform/app-settings";
import type { CameraAccess } from "@/platform/camera-access";
import type { CameraHandle } from "@/platform/camera-preview";
import { lazyView } from "@/utils/lazy-view";

import { COLORS, CAMERA, PANEL_CONTENT } from "../panel-sizes";
import { refreshCameraAccess } from "./camera-access";

/**
 * Without an `action` the message stands alone, with no button.
 */
type SheetPlaceholderProps = { message: string; action?: { label: string; onPress: () => void } };

/** Stands where there is nothing to show yet, and says why. */
export function SheetPlaceholder({ message, action }: SheetPlaceholderProps) {
  return (
    <View className="flex-1 items-center justify-center gap-4 px-12">
      <Text variant="subhead" className="text-center" style={{ color: COLORS.placeholder }}>
        {message}
      </Text>
      {action && (
        <Pressable
          role="button"
          className="rounded-full px-5 py-2.5 active:opacity-70"
          style={{ backgroundColor: COLORS.accentGlass }}
          onPress={action.onPress}
        >
          <Text variant="subhead" weight="semibold" style={{ color: COLORS.text }}>
            {action.label}
          </Text>
        </Pressable>
      )}
    </View>
  );
}

/**
 * The module is imported when the view is first needed, not with this file. Until it has loaded,
 * the `Suspense` around the preview shows nothing.
 */
const CameraPreview = lazyView(async () => (await import("@/platform/camera-preview")).CameraPreview);

type CameraSheetProps = {
  width: number;
  height: number;
  facing: "back" | "front";
  flash: "off" | "on";
  /** Null until the system has told. */
  permission: CameraAccess | null;
  /** A photo is leaving for the composer and takes the preview's place. */
  lifting: boolean;
  /**
   * Passed to the preview as its ref, so it is filled only while the preview is mounted.
   */
  handle: Ref<CameraHandle>;
};

/** What the camera sees, or why it sees nothing. */
export function CameraSheet({ width, height, facing, flash, permission, lifting, handle }: CameraSheetProps) {
  const t = useText();
  // Access can be changed in the system's settings while the app is in the background, so it is
  // read again on each return. The empty list keeps one listener for the life of the view, removed
  // when it goes.
  useEffect(() => {
    const subscription = AppState.addEventListener("change", (state) => {
      if (state === "active") void refreshCameraAccess();
    });
    return () => subscription.remove();
  }, []);

  // Three cases: null means waiting, with no button; refused gives the reason, plus a button if
  // `openAppSettings` exists; granted gives the preview. Lifting drops the background as well as
  // the opacity, or a filled box would remain.
  return (
    <View style={[PANEL_CONTENT, { width, height, backgroundColor: lifting ? undefined : COLORS.background }]}>
      {permission?.granted ? (
        <View className="flex-1" style={{ opacity: lifting ? 0 : 1 }}>
          <Suspense>
            <CameraPreview ref={handle} facing={facing} flash={flash} quality={CAMERA.quality} />
          </Suspense>
        </View>
      ) : (
        <SheetPlaceholder
          message={t(permission ? "attachments.camera.accessOff" : "attachments.camera.waitingForAccess")}
          action={
            permission && openAppSettings
              ? { label: t("attachments.openSettings"), onPress: openAppSettings }
              : undefined
          }
        />
      )}
    </View>
  );
}
