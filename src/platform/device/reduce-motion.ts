import { AccessibilityInfo } from "react-native";

/** Calls `onChange` with the system's reduce-motion setting, soon after the call and at each change. */
export function watchReduceMotion(onChange: (isReduced: boolean) => void): void {
  AccessibilityInfo.addEventListener("reduceMotionChanged", onChange);
  void AccessibilityInfo.isReduceMotionEnabled().then(onChange);
}
