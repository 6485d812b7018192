import type { NativeScrollEvent, NativeSyntheticEvent, ScrollViewProps } from "react-native";

/** Props of a scroll view with pages that tells how far it was scrolled once it comes to rest at a page. */
export function onPageScroll(
  onScroll: (event: NativeSyntheticEvent<NativeScrollEvent>) => void,
): Pick<ScrollViewProps, "onMomentumScrollEnd" | "onScroll" | "scrollEventThrottle"> {
  return { onMomentumScrollEnd: onScroll };
}
