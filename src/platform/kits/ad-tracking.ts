import { useRef, type RefObject } from "react";
import type { LayoutChangeEvent, View } from "react-native";

type AdView = {
  ad: object;
  /** At least half of it is on the screen. */
  isViewable: boolean;
  onClick: () => void;
};

export type AdTracking = {
  viewRef: RefObject<View | null>;
  onLayout: (event: LayoutChangeEvent) => void;
  handleClick: () => void;
};

/**
 * An advertising kit would count here for how long an advertisement is visible, and its presses. This build has none,
 * so nothing is counted.
 */
export function useAdTracking({ onClick }: AdView): AdTracking {
  const viewRef = useRef<View>(null);
  return { viewRef, onLayout: () => undefined, handleClick: onClick };
}
