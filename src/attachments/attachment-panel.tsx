import type { ReactNode } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { OverKeyboardView } from "react-native-keyboard-controller";

import { useText } from "@/i18n";

import { AttachmentMenu } from "./attachment-menu";
import { CameraControls } from "./camera/camera-controls";
import { CameraView } from "./camera/camera-view";
import { FlyingPhoto } from "./camera/flying-photo";
import { useAttachmentPanel } from "./panel-provider";
import { PanelSurface } from "./panel/panel-surface";

type HostProps = { overKeyboard: boolean; visible: boolean; children: ReactNode };

/** Covers the whole window. A keyboard that was open stays open beneath the panel. */
function Host({ overKeyboard, visible, children }: HostProps) {
  if (overKeyboard) return <OverKeyboardView visible={visible}>{children}</OverKeyboardView>;
  if (!visible) return null;
  return (
    <View className="absolute inset-0 z-1" pointerEvents="box-none">
      {children}
    </View>
  );
}

/**
 * Grows out of the composer's plus button: a menu that turns into the camera. Rendered after the composer and with the
 * same z-index, so that it lies above it.
 */
export function AttachmentPanel() {
  const { mode, overKeyboard } = useAttachmentPanel().panel;
  const isOpen = mode !== "closed";
  return (
    <Host overKeyboard={overKeyboard} visible={isOpen}>
      {isOpen && <OpenPanel />}
    </Host>
  );
}

function OpenPanel() {
  const t = useText();
  const { panel, layout, camera, flight } = useAttachmentPanel();
  const isBusy = flight.photo !== undefined || panel.closing;
  const shown = panel.mode === "menu" ? "menu" : "camera";
  return (
    <View style={StyleSheet.absoluteFill} pointerEvents={isBusy ? "none" : "box-none"}>
      <Pressable
        role="button"
        aria-label={t("attachments.sheet.closeMenu")}
        className="web:cursor-default"
        style={StyleSheet.absoluteFill}
        onPress={panel.dismiss}
      />
      <PanelSurface
        panel={panel}
        layout={layout}
        interactive={isBusy ? "none" : shown}
        menu={<AttachmentMenu onSelect={panel.onMenuAction} />}
        camera={
          panel.isCameraMounted && <CameraView camera={camera} layout={layout} isPhotoLeaving={flight.hasTakenOff} />
        }
      />
      {panel.isCameraMounted && (
        <CameraControls
          camera={camera}
          layout={layout}
          isActive={shown === "camera" && !isBusy}
          fade={panel.cameraOpacity}
          onBack={panel.backToMenu}
        />
      )}
      {flight.photo && <FlyingPhoto flight={flight} layout={layout} />}
    </View>
  );
}
