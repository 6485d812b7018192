import type { NativeScrollEvent, NativeSyntheticEvent, ScrollViewProps } from "react-native";

/** Props of a scroll view that calls `onSettled` when it stops moving. */
export function whenScrollSettles(
  onSettled: (event: NativeSyntheticEvent<NativeScrollEvent>) => void,
): Pick<ScrollViewProps, "onMomentumScrollEnd" | "onScroll" | "scrollEventThrottle"> {
  return { onMomentumScrollEnd: onSettled };
}
