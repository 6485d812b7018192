import { LinearGradient } from "expo-linear-gradient";
import { View } from "react-native";

import { useThemeColor } from "../theme/colors";

/** How high the fade above the composer is. */
export const COMPOSER_SCRIM_FADE = 40;
const HEADER_OVERHANG = 28;

function useFade() {
  const background = useThemeColor("background");
  return { solid: background, clear: `${background}00` } as const;
}

/** Fades out the conversation that scrolls under the composer. Fills its parent. */
export function ComposerScrim() {
  const { solid, clear } = useFade();
  return (
    <View className="absolute inset-0">
      <LinearGradient colors={[clear, solid]} style={{ height: COMPOSER_SCRIM_FADE }} />
      <View className="flex-1 bg-background" />
    </View>
  );
}

/** Fades out the conversation that scrolls under a header of the given height. */
export function HeaderScrim({ height }: { height: number }) {
  const { solid, clear } = useFade();
  return (
    <LinearGradient
      pointerEvents="none"
      colors={[solid, solid, clear]}
      locations={[0, 0.55, 1]}
      style={{ position: "absolute", top: 0, left: 0, right: 0, height: height + HEADER_OVERHANG }}
    />
  );
}
