import type { LayoutChangeEvent } from "react-native";

/** For the `onLayout` of a long list. Only browsers need it, see there. */
export function reportScroll(_event: LayoutChangeEvent): void {}
