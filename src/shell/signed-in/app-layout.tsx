import { StatusBar } from "expo-status-bar";
import { useEffect } from "react";

import { ModelProvider } from "@/models/model-provider";
import { useText } from "@/i18n";

import { queueWelcome } from "../welcome/app-opens";
import { fallbackModels } from "./fallback-models";
import { ThemeProvider, useSystemBackgroundColor } from "./look";
import { useQuickActions } from "./quick-actions";
import { RootDrawer } from "./root-drawer";
import { StackLayout } from "./stack-layout";

/** Everything that a signed-in user sees. */
export function AppLayout() {
  const t = useText();
  useQuickActions();
  useSystemBackgroundColor();
  useEffect(() => queueWelcome("home"), []);
  return (
    <ThemeProvider>
      <ModelProvider models={fallbackModels(t)}>
        <RootDrawer>
          <StackLayout />
        </RootDrawer>
      </ModelProvider>
      <StatusBar style="auto" />
    </ThemeProvider>
  );
}
