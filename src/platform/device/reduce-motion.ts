import { AccessibilityInfo } from "react-native";

/** Tells the system's reduce-motion setting once, and again whenever it changes. */
export function watchReduceMotion(onChange: (isReduced: boolean) => void): void {
  AccessibilityInfo.addEventListener("reduceMotionChanged", onChange);
  void AccessibilityInfo.isReduceMotionEnabled().then(onChange);
}
