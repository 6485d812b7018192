import { AccessibilityInfo, type HostInstance } from "react-native";

/** Takes a screen reader to a view. The keyboard stays as it is. */
export function moveFocus(view: HostInstance | null): void {
  if (view) AccessibilityInfo.sendAccessibilityEvent(view, "focus");
}
