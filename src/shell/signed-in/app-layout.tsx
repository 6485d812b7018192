import { StatusBar } from "expo-status-bar";
import { useEffect } from "react";

import { useModelUpkeep } from "@/models/upkeep";

import { queueWelcome } from "../welcome/app-opens";
import { ThemeProvider, useSystemBackgroundColor } from "./look";
import { useQuickActions } from "./quick-actions";
import { RootDrawer } from "./root-drawer";
import { StackLayout } from "./stack-layout";

/** Everything that a signed-in user sees. */
export function AppLayout() {
  useQuickActions();
  useModelUpkeep();
  useSystemBackgroundColor();
  useEffect(() => queueWelcome("home"), []);
  return (
    <ThemeProvider>
      <RootDrawer>
        <StackLayout />
      </RootDrawer>
      <StatusBar style="auto" />
    </ThemeProvider>
  );
}
