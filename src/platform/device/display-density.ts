import { reloadAppAsync } from "expo";
import { Dimensions } from "react-native";

/** Texts keep the size that they were once measured with, and would be cut on a display of another density. */
export function restartOnNewDensity(): void {
  const { scale } = Dimensions.get("window");
  Dimensions.addEventListener("change", ({ window }) => {
    if (window.scale !== scale) void reloadAppAsync();
  });
}
