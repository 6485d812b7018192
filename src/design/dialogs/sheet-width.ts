import { useWindowDimensions } from "react-native";

const WIDEST = 640;

/** How wide the content of a bottom sheet is. */
export function useSheetWidth(): number {
  return Math.min(useWindowDimensions().width, WIDEST);
}
