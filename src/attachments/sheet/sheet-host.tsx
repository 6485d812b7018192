import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { OverKeyboardView } from "react-native-keyboard-controller";

type SheetHostProps = { overKeyboard: boolean; visible: boolean; children: ReactNode };

/** Holds the sheet over the whole window, and over the keyboard where that was open: it stays open underneath. */
export function SheetHost({ overKeyboard, visible, children }: SheetHostProps) {
  if (overKeyboard) return <OverKeyboardView visible={visible}>{children}</OverKeyboardView>;
  if (!visible) return null;
  return (
    <View style={StyleSheet.absoluteFill} pointerEvents="box-none">
      {children}
    </View>
  );
}
