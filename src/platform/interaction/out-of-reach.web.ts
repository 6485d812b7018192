/*
 * `inert` keeps clicks and the focus out, which `aria-hidden` alone doesn't.
 */
import type { ViewProps } from "react-native";

import type * as device from "./out-of-reach";

export const useOutOfReach: typeof device.useOutOfReach = (isOut) =>
  ({ inert: isOut, "aria-hidden": isOut }) as ViewProps;
