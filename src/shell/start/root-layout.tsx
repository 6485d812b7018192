import "@/global.css";

import { GestureHandlerRootView } from "react-native-gesture-handler";
import { KeyboardProvider } from "react-native-keyboard-controller";
import { SafeAreaListener } from "react-native-safe-area-context";
import { Uniwind } from "uniwind";

import { AuthProvider } from "@/api/session";
import { useFontsReady } from "@/platform/fonts";
import { analytics } from "@/utils/analytics";

import { useInterfaceLanguageSync } from "./language-sync";
import { QueryProvider } from "./query-provider";
import { SplashGate } from "./splash-gate";

export { ErrorBoundary } from "./render-failure";

// Before the first screen is named.
analytics.start();

/** Puts the home screen beneath whatever address the app is opened with. */
export const unstable_settings = { anchor: "index" };

export function RootLayout() {
  const areFontsReady = useFontsReady();
  useInterfaceLanguageSync();
  if (!areFontsReady) return null;
  return (
    <SafeAreaListener onChange={({ insets }) => Uniwind.updateInsets(insets)}>
      {/* A browser zooms out to show whatever reaches beyond the window. */}
      <GestureHandlerRootView style={{ flex: 1, overflow: "hidden" }}>
        <KeyboardProvider>
          <QueryProvider>
            <AuthProvider>
              <SplashGate />
            </AuthProvider>
          </QueryProvider>
        </KeyboardProvider>
      </GestureHandlerRootView>
    </SafeAreaListener>
  );
}
