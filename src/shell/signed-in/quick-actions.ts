import * as QuickActions from "expo-quick-actions";
import { useEffect } from "react";
import * as v from "valibot";

import { getSupportUrl } from "@/account/support";
import { useText } from "@/i18n";
import { openLink } from "@/platform/links/open-link";
import { randomUUID } from "@/platform/device/random-uuid";
import { deviceStore } from "@/utils/stores";

/** Each run sets the action anew, with a mark of its own. */
const RUN = randomUUID();

/** The mark of the action that started the app last. */
const useLastLaunch = deviceStore<{ mark: string }>()(() => ({ mark: "" }), {
  name: "quick-action",
  kept: { mark: v.string() },
});

/** Tells whether the action was one of ours. */
export function openHelp(action: { id: string }): boolean {
  if (action.id !== "help") return false;
  void openLink(getSupportUrl());
  return true;
}

/** Android tells the action again whenever it restarts an app that it had ended, which the user didn't ask for. */
export function openLaunchHelp({ id, params }: QuickActions.Action): void {
  const mark = String(params?.run);
  if (mark === useLastLaunch.getState().mark) return;
  useLastLaunch.setState({ mark });
  openHelp({ id });
}

/** The action that started the app. It waits for the first sign-in of the run and is then spent. */
let launchAction = QuickActions.initial;

/** "Get help" on the app's icon on the home screen. */
export function useQuickActions(): void {
  const t = useText();
  const title = t("settings.getHelp");

  useEffect(() => {
    void QuickActions.setItems([{ id: "help", title, icon: "help", params: { run: RUN } }]);
  }, [title]);

  useEffect(() => {
    if (launchAction) openLaunchHelp(launchAction);
    launchAction = undefined;
    const subscription = QuickActions.addListener(openHelp);
    return () => subscription.remove();
  }, []);
}
