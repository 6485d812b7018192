import type { RefObject } from "react";
import type { HostInstance, View } from "react-native";

import { deviceStore } from "@/utils/stores";

/** What the finger was on that opened the menu which is open now. */
export const useHeldView = deviceStore<{ touched: HostInstance | null }>()(() => ({ touched: null }));

/** Whether the open menu is about this view. */
export const useIsHeld = (view: RefObject<View | null>): boolean =>
  useHeldView(({ touched }) => touched !== null && view.current?.contains(touched) === true);
