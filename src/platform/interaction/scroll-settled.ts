import type { NativeScrollEvent, NativeSyntheticEvent, ScrollViewProps } from "react-native";

/** Listens for the place at which a scroll view comes to rest. */
export function whenScrollSettles(
  onSettled: (event: NativeSyntheticEvent<NativeScrollEvent>) => void,
): Pick<ScrollViewProps, "onMomentumScrollEnd" | "onScroll" | "scrollEventThrottle"> {
  return { onMomentumScrollEnd: onSettled };
}
