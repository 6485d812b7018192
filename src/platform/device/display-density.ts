import { reloadAppAsync } from "expo";
import { Dimensions } from "react-native";

/** React Native measures a text only once, so a change of the display's density would leave texts cut off. */
export function restartOnNewDensity(): void {
  const { scale } = Dimensions.get("window");
  Dimensions.addEventListener("change", ({ window }) => {
    if (window.scale !== scale) void reloadAppAsync();
  });
}
