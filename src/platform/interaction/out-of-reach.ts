import type { ViewProps } from "react-native";

/** Keeps touches, the keyboard and screen readers from a view that stays in sight. */
export const useOutOfReach = (isOut: boolean): ViewProps => ({
  "aria-hidden": isOut,
  pointerEvents: isOut ? "none" : "auto",
});
