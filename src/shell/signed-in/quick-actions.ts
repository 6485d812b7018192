import * as QuickActions from "expo-quick-actions";
import { useEffect } from "react";

import { getSupportUrl } from "@/account/support";
import { useText } from "@/i18n";
import { openLink } from "@/platform/open-link";

/** Tells whether the action was one of ours. */
export function openHelp(action: { id: string }): boolean {
  if (action.id !== "help") return false;
  void openLink(getSupportUrl());
  return true;
}

/** The action that started the app. It waits for the first sign-in of the run and is then spent. */
let launchAction = QuickActions.initial;

/** "Get help" on the app's icon on the home screen. */
export function useQuickActions(): void {
  const t = useText();
  const title = t("settings.getHelp");

  useEffect(() => {
    void QuickActions.setItems([{ id: "help", title, icon: "help" }]);
  }, [title]);

  useEffect(() => {
    if (launchAction) openHelp(launchAction);
    launchAction = undefined;
    const subscription = QuickActions.addListener(openHelp);
    return () => subscription.remove();
  }, []);
}
