import { AccessibilityInfo } from "react-native";

/** Has a screen reader say what just happened, wherever its user is. */
export const announce = (text: string): void => AccessibilityInfo.announceForAccessibility(text);
