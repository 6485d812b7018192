import { AccessibilityInfo } from "react-native";

/** Has a screen reader say the text, whatever has its focus. */
export const announce = (text: string): void => AccessibilityInfo.announceForAccessibility(text);
