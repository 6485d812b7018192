/*
 * Puts the attachment sheet over the window and wires its state to the parts that show it. The
 * host picks the layer, and the open sheet stacks a backdrop that dismisses on press, the panel,
 * the camera's bar and the flying photos, later ones on top. State and handlers come from the
 * sheet object passed in, so these components keep none of their own.
 */
import type { ReactNode } from "react";
import { StyleSheet, View, Pressable } from "react-native";
import { OverKeyboardView } from "react-native-keyboard-controller";

import { useText } from "@/i18n";

import { CameraBar } from "../camera/camera-bar";
import { CameraSheet } from "../camera/camera-sheet";
import { AttachmentFlight } from "../flights/attachment-flight";
import type { AttachmentSheetState } from "../use-attachment-sheet";
import { AttachmentMenu } from "./attachment-menu";
import { AttachmentPanel } from "./attachment-panel";

type SheetHostProps = { overKeyboard: boolean; visible: boolean; children: ReactNode };

/** Holds the sheet over the whole window, and over the keyboard where that was open: it stays open underneath. */
export function SheetHost({ overKeyboard, visible, children }: SheetHostProps) {
  // This view stays mounted while hidden and is told through visible, whereas the plain host below
  // is removed when closed.
  if (overKeyboard) return <OverKeyboardView visible={visible}>{children}</OverKeyboardView>;
  if (!visible) return null;
  return (
    <View style={StyleSheet.absoluteFill} pointerEvents="box-none">
      {children}
    </View>
  );
}

/** The whole sheet: what closes it, the panel, the camera's controls and photos on their way to the composer. */
export function AttachmentSheet({ sheet }: { sheet: AttachmentSheetState }) {
  // The contents are mounted only while the mode isn't closed. A panel that is still closing keeps
  // them, as long as its mode says so.
  const isOpen = sheet.panel.mode !== "closed";
  return (
    <SheetHost overKeyboard={sheet.panel.overKeyboard} visible={isOpen}>
      {isOpen && <OpenSheet sheet={sheet} />}
    </SheetHost>
  );
}

function OpenSheet({ sheet }: { sheet: AttachmentSheetState }) {
  const t = useText();
  const { panel, isFlying, sheetLeft, gridWidth, gridHeight, plusCenter, bottomLimit, gridTop } = sheet;
  // While photos fly or the panel closes, the root takes no touches at all, so neither the
  // backdrop nor a button can start a second action.
  const isBusy = isFlying || panel.closing;
  // Follows the sheet's content and not the mode, so the camera and its bar can be mounted while
  // the menu is showing. The bar is active only in camera mode and when nothing is busy.
  const holdsCamera = panel.sheet === "camera";
  // Every open mode other than the menu counts as the grid.
  const shownFace = panel.mode === "menu" ? "menu" : "grid";
  return (
    <View style={StyleSheet.absoluteFill} pointerEvents={isBusy ? "none" : "box-none"}>
      <Pressable
        role="button"
        aria-label={t("attachments.sheet.closeMenu")}
        className="web:cursor-default"
        style={StyleSheet.absoluteFill}
        onPress={panel.dismiss}
      />
      <AttachmentPanel
        sheetLeft={sheetLeft}
        gridWidth={gridWidth}
        gridHeight={gridHeight}
        plusCenter={plusCenter}
        bottomLimit={bottomLimit}
        gridTop={gridTop}
        open={panel.open}
        morph={panel.morph}
        menuOpacity={panel.menuOpacity}
        gridOpacity={panel.gridOpacity}
        isClosing={panel.closing}
        interactive={isBusy ? "none" : shownFace}
        menu={<AttachmentMenu onSelect={panel.onMenuAction} />}
        grid={
          holdsCamera && (
            <CameraSheet
              handle={sheet.cameraRef}
              width={gridWidth}
              height={gridHeight}
              facing={sheet.facing}
              flash={sheet.flash}
              permission={sheet.cameraPermission}
              lifting={sheet.isAloft}
            />
          )
        }
      />
      {holdsCamera && (
        <CameraBar
          left={sheetLeft}
          width={gridWidth}
          bottomInset={sheet.sheetBottomInset}
          active={panel.mode === "camera" && !isBusy}
          fade={panel.gridOpacity}
          flash={sheet.flash}
          onBack={panel.backToMenu}
          onCapture={sheet.capturePhoto}
          onFlip={sheet.flipCamera}
          onToggleFlash={sheet.toggleFlash}
        />
      )}
      <AttachmentFlight
        flights={sheet.flights}
        sheetRight={sheetLeft + gridWidth}
        attach={sheet.attach}
        isAloft={sheet.isAloft}
        onShown={sheet.takeOff}
        slotOrigin={sheet.slotOrigin}
      />
    </View>
  );
}
