import { router, useNavigationContainerRef, type Href } from "expo-router";
import { CommonActions } from "expo-router/react-navigation";
import { useEffect } from "react";

import { useDrawer } from "@/design/panels/drawer-state";
import { closeLayers } from "@/platform/interaction/modal-layer";
import { resetOnSignOut } from "@/utils/stores";

/** The last link that was opened before the signed-in screens were shown. */
let pendingLink: string | undefined;
resetOnSignOut(() => (pendingLink = undefined));

/** Set while the signed-in screens are shown. */
let openPath: ((address: string) => void) | undefined;

/** The router would take seconds to read a much longer link. The app has none. */
const LONGEST_LINK = 2000;

/** "zephal://vault" and "zephal:///vault" both lead to "/vault". */
export const pathOf = (link: string): string => link.replace(/^[^:/]+:\/*/, "/");

/**
 * The router calls this for each link to the app and opens the returned path. Links that arrive while the app is
 * running are opened here instead, because the router would lose those before the sign-in. It doesn't lose the one that
 * starts the app (`initial`).
 */
export function handleLink({ path, initial }: { path: string; initial: boolean }): string | null {
  if (initial) return path.length > LONGEST_LINK ? "/" : path;
  if (openPath) openPath(pathOf(path));
  else pendingLink = pathOf(path);
  return null;
}

type Navigation = ReturnType<typeof useNavigationContainerRef>;

/** Makes Back lead to the settings from one of their screens, as when the link starts the app. */
const WITH_ANCHOR = { withAnchor: true };

function navigateTo(address: string, navigation: Navigation): void {
  const options: { presentation?: string } | undefined = navigation.getCurrentOptions();
  // Goes back to the home screen. Navigating there would open a second one.
  if (/^\/(\?|$)/.test(address)) router.dismissTo(address as Href);
  else if (options?.presentation === "formSheet") router.replace(address as Href, WITH_ANCHOR);
  else router.navigate(address as Href, WITH_ANCHOR);
}

/** While the signed-in screens are shown, opens each link, first the one that arrived before the sign-in. */
export function useLinks(): void {
  const navigation = useNavigationContainerRef();
  useEffect(() => {
    if (pendingLink !== undefined) navigateTo(pendingLink, navigation);
    pendingLink = undefined;
    openPath = (address) => {
      useDrawer.getState().closeDrawer();
      closeLayers();
      navigateTo(address, navigation);
    };
    return () => {
      openPath = undefined;
      // The router remembers the link that started the app, and would open it again for the next user.
      const root = navigation.isReady() ? navigation.getRootState().routes[0] : undefined;
      if (root) navigation.dispatch({ ...CommonActions.replaceParams({}), source: root.key });
    };
  }, [navigation]);
}
