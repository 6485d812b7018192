import { router, useNavigationContainerRef, type Href } from "expo-router";
import { CommonActions } from "expo-router/react-navigation";
import { useEffect } from "react";

import { useDrawer } from "@/design/panels/drawer-state";
import { closeLayers } from "@/platform/interaction/modal-layer";
import { resetOnSignOut } from "@/utils/stores";

/** The last link that was tapped while nobody could see the screens. */
let waiting: string | undefined;
resetOnSignOut(() => (waiting = undefined));

/** Set while the signed-in screens are there. */
let show: ((address: string) => void) | undefined;

/** "zephal://vault" and "zephal:///vault" both lead to "/vault". */
export const addressIn = (link: string): string => link.replace(/^[^:/]+:\/*/, "/");

/**
 * Takes every link that is tapped while the app runs out of the router's hands, which loses those that come before the
 * sign-in. The one that starts the app stays with it.
 */
export function takeLink({ path, initial }: { path: string; initial: boolean }): string | null {
  if (initial) return path;
  if (show) show(addressIn(path));
  else waiting = addressIn(path);
  return null;
}

type Navigation = ReturnType<typeof useNavigationContainerRef>;

function goTo(address: string, navigation: Navigation): void {
  const options: { presentation?: string } | undefined = navigation.getCurrentOptions();
  // Pushed, another home screen would stand above the first.
  if (/^\/(\?|$)/.test(address)) router.dismissTo(address as Href);
  else if (options?.presentation === "formSheet") router.replace(address as Href);
  else router.navigate(address as Href);
}

/** Opens links where they can be seen, beginning with the one that waits for the sign-in. */
export function useLinks(): void {
  const navigation = useNavigationContainerRef();
  useEffect(() => {
    if (waiting !== undefined) goTo(waiting, navigation);
    waiting = undefined;
    show = (address) => {
      useDrawer.getState().closeDrawer();
      closeLayers();
      goTo(address, navigation);
    };
    return () => {
      show = undefined;
      // The router keeps the link that started the app, and would open it for the next user too.
      const root = navigation.isReady() ? navigation.getRootState().routes[0] : undefined;
      if (root) navigation.dispatch({ ...CommonActions.replaceParams({}), source: root.key });
    };
  }, [navigation]);
}
