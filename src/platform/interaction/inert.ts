import type { ViewProps } from "react-native";

/** Props of a view that stays visible but takes no touches, and that the keyboard and screen readers skip. */
export const useInert = (isInert: boolean): ViewProps => ({
  "aria-hidden": isInert,
  pointerEvents: isInert ? "none" : "auto",
});
