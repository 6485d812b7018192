import * as QuickActions from "expo-quick-actions";
import { useEffect } from "react";
import * as v from "valibot";

import { getSupportUrl } from "@/account/support";
import { useText } from "@/i18n";
import { openLink } from "@/platform/links/open-link";
import { randomUUID } from "@/platform/device/random-uuid";
import { deviceStore } from "@/utils/stores";

/** Identifies this run of the app, in which the quick action was set. */
const RUN_ID = randomUUID();

/** The run that had set the action with which the app was last started. */
const useLastLaunchRun = deviceStore<{ run: string }>()(() => ({ run: "" }), {
  name: "quick-action",
  kept: { run: v.string() },
});

/** Opens a mail to the support. Returns false for an unknown action. */
export function openHelp(action: { id: string }): boolean {
  if (action.id !== "help") return false;
  void openLink(getSupportUrl());
  return true;
}

/**
 * For the action that started the app. When Android has ended the app and restarts it, it reports the same action
 * again, which must not open help a second time.
 */
export function openLaunchHelp({ id, params }: QuickActions.Action): void {
  const run = String(params?.run);
  if (run === useLastLaunchRun.getState().run) return;
  useLastLaunchRun.setState({ run });
  openHelp({ id });
}

/** The action that started the app, until it has run after the first sign-in. */
let launchAction = QuickActions.initial;

/** Adds "Get help" to the menu of the app's icon on the home screen. */
export function useQuickActions(): void {
  const t = useText();
  const title = t("settings.getHelp");

  useEffect(() => {
    const help = { id: "help", title, icon: "help", params: { run: RUN_ID } };
    QuickActions.setItems([help]).catch((error: unknown) => console.warn("Quick actions could not be set", error));
  }, [title]);

  useEffect(() => {
    if (launchAction) openLaunchHelp(launchAction);
    launchAction = undefined;
    const subscription = QuickActions.addListener(openHelp);
    return () => subscription.remove();
  }, []);
}
