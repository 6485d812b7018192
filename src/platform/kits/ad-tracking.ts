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
 * The place of the advertising kit, which counts how long an advertisement is seen, and presses. There is no kit in
 * this build, so nothing is counted.
 */
export function useAdTracking({ onClick }: AdView): AdTracking {
  const viewRef = useRef<View>(null);
  return { viewRef, onLayout: () => undefined, handleClick: onClick };
}
