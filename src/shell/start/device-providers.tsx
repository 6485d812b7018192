import "@/global.css";

import type { ReactNode } from "react";
import { GestureHandlerRootView } from "react-native-gesture-handler";
import { KeyboardProvider } from "react-native-keyboard-controller";
import { SafeAreaListener } from "react-native-safe-area-context";
import { Uniwind } from "uniwind";

import { useFontsReady } from "@/platform/fonts";

/** What every view needs of the device: fonts, safe areas, gestures and the keyboard. */
export function DeviceProviders({ children }: { children: ReactNode }) {
  const areFontsReady = useFontsReady();
  if (!areFontsReady) return null;
  return (
    <SafeAreaListener onChange={({ insets }) => Uniwind.updateInsets(insets)}>
      {/* A browser zooms out to show whatever reaches beyond the window. */}
      <GestureHandlerRootView style={{ flex: 1, overflow: "hidden" }}>
        <KeyboardProvider>{children}</KeyboardProvider>
      </GestureHandlerRootView>
    </SafeAreaListener>
  );
}
