import { useRef, type RefObject } from "react";
import type { LayoutChangeEvent, View } from "react-native";

export type AdTracking = {
  viewRef: RefObject<View | null>;
  onLayout: (event: LayoutChangeEvent) => void;
  handleClick: () => void;
};

/**
 * The place of the advertising kit, with the kit's own parameters: it counts how long an advertisement is seen, and
 * presses. There is no kit in this build, so nothing is counted.
 */
export function useAdTracking(
  _ad: object,
  _second: false,
  _third: undefined,
  onClick: () => void,
  _isViewable: boolean,
): AdTracking {
  const viewRef = useRef<View>(null);
  return { viewRef, onLayout: () => undefined, handleClick: onClick };
}
