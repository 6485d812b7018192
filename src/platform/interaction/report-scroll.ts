import type { LayoutChangeEvent } from "react-native";

/** For the `onLayout` of a long list. Phones know where a list stands when its screen is shown again. */
export function reportScroll(_event: LayoutChangeEvent): void {}
