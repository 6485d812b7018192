/*
 * `inert` blocks clicks and focus for everything inside the view, too.
 */
import type { ViewProps } from "react-native";

import type * as device from "./inert";

export const useInert: typeof device.useInert = (isInert) => ({ inert: isInert, "aria-hidden": isInert }) as ViewProps;
