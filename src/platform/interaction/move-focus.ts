import { AccessibilityInfo, type HostInstance } from "react-native";

/** Moves a screen reader's focus to a view. That of the keyboard stays where it is. */
export function moveFocus(view: HostInstance | null): void {
  if (view) AccessibilityInfo.sendAccessibilityEvent(view, "focus");
}
