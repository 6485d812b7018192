import type { ViewProps } from "react-native";

export const outOfReach = (isOut: boolean): ViewProps => ({ inert: isOut }) as ViewProps;
