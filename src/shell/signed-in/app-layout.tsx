import { useModelSetup } from "@/models/model-setup";

import { queueWelcome } from "../welcome/welcome-state";
import { useLinks } from "./links";
import { ThemeProvider, useSystemBackgroundColor } from "./navigation-theme";
import { useQuickActions } from "./quick-actions";
import { RootDrawer } from "./root-drawer";
import { StackLayout } from "./stack-layout";

// Has to run before the first chat is shown, which opens the keyboard unless the welcome is waiting.
queueWelcome("home");

/** The app for a signed-in user. */
export function AppLayout() {
  useLinks();
  useQuickActions();
  useModelSetup();
  useSystemBackgroundColor();
  return (
    <ThemeProvider>
      <RootDrawer>
        <StackLayout />
      </RootDrawer>
    </ThemeProvider>
  );
}
