import type { RefObject } from "react";
import type { HostInstance, View } from "react-native";

import { deviceStore } from "@/utils/stores";

/** The view on which the user pressed to open the menu that is open now. */
export const useHeldView = deviceStore<{ touched: HostInstance | null }>()(() => ({ touched: null }));

/** Whether the open menu was opened from this view, which stays highlighted meanwhile. */
export const useIsHeld = (view: RefObject<View | null>): boolean =>
  useHeldView(({ touched }) => touched !== null && view.current?.contains(touched) === true);
