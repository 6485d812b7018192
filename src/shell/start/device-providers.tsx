import "@/global.css";

import { type ReactNode, useLayoutEffect } from "react";
import { GestureHandlerRootView } from "react-native-gesture-handler";
import { KeyboardProvider } from "react-native-keyboard-controller";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { Uniwind } from "uniwind";

import { useRestoreFocus } from "@/platform/interaction/restore-focus";
import { useFontsReady } from "@/platform/drawing/fonts";
import { usePressKeys } from "@/platform/interaction/press-keys";
import { useTapGuard } from "@/platform/interaction/tap-guard";

/** What every view needs of the device: fonts, safe areas, gestures and the keyboard. */
export function DeviceProviders({ children }: { children: ReactNode }) {
  const insets = useSafeAreaInsets();
  // Has to be set before the first frame. Otherwise everything moves after it.
  useLayoutEffect(() => Uniwind.updateInsets(insets), [insets]);
  const areFontsReady = useFontsReady();
  useRestoreFocus();
  usePressKeys();
  const tapGuard = useTapGuard();
  if (!areFontsReady) return null;
  return (
    // A mobile browser zooms out if anything is wider than the window, so that is hidden.
    <GestureHandlerRootView style={{ flex: 1, overflow: "hidden" }} {...tapGuard}>
      <KeyboardProvider>{children}</KeyboardProvider>
    </GestureHandlerRootView>
  );
}
