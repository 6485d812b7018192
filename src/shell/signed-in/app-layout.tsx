import { useModelSetup } from "@/models/model-setup";

import { queueWelcome } from "../welcome/app-opens";
import { useLinks } from "./links";
import { ThemeProvider, useSystemBackgroundColor } from "./look";
import { useQuickActions } from "./quick-actions";
import { RootDrawer } from "./root-drawer";
import { StackLayout } from "./stack-layout";

// Before the first chat decides whether to take the focus.
queueWelcome("home");

/** Everything that a signed-in user sees. */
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
