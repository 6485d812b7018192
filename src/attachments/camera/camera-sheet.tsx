import { lazy, Suspense, useEffect, type Ref } from "react";
import { AppState, View } from "react-native";

import { CAMERA, COLORS, PANEL_CONTENT } from "../panel-sizes";
import { useText } from "@/i18n";
import { openAppSettings } from "@/platform/app-settings";
import type { CameraAccess } from "@/platform/camera-access";
import type { CameraHandle } from "@/platform/camera-preview";

import { refreshCameraAccess } from "./camera-access";
import { SheetPlaceholder } from "./sheet-placeholder";

const CameraPreview = lazy(async () => ({ default: (await import("@/platform/camera-preview")).CameraPreview }));

type CameraSheetProps = {
  width: number;
  height: number;
  facing: "back" | "front";
  flash: "off" | "on";
  /** Null until the system has told. */
  permission: CameraAccess | null;
  /** A photo is leaving for the composer and takes the preview's place. */
  lifting: boolean;
  handle: Ref<CameraHandle>;
};

/** What the camera sees, or why it sees nothing. */
export function CameraSheet({ width, height, facing, flash, permission, lifting, handle }: CameraSheetProps) {
  const t = useText();
  useEffect(() => {
    const subscription = AppState.addEventListener("change", (state) => {
      if (state === "active") void refreshCameraAccess();
    });
    return () => subscription.remove();
  }, []);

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
