/*
 * Reports a screen when its derived name changes, not at each navigation.
 */
import { useSegments } from "expo-router";
import { useEffect } from "react";

import { useAuth } from "@/api/session";
import { analytics } from "@/utils/analytics";

import { screenName } from "./screen-name";

/** Reports the open screen to analytics and crash reports. */
export function useScreenTracking(): void {
  const kind = useAuth(({ state }) => state.kind);
  const name = screenName(kind, useSegments());
  // From one project's chat to another's the name stays "/project/[id]/chat", so nothing new is
  // reported.
  useEffect(() => {
    if (name !== undefined) analytics.screen(name);
  }, [name]);
}
