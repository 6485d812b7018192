import { LinearGradient } from "expo-linear-gradient";

import { useThemeColor } from "@/design/theme/colors";

/** How far a scrim reaches beyond its bar. */
export const EDGE_SCRIM_FADE = 20;

type EdgeScrimProps = { height: number; placement: "top" | "bottom" };

/** Fades out a list beneath a fixed bar of the given height. */
export function EdgeScrim({ height, placement }: EdgeScrimProps) {
  const color = useThemeColor("background");
  const solid = height / (height + EDGE_SCRIM_FADE);
  const middle = (1 + solid) / 2;
  const isTop = placement === "top";
  return (
    <LinearGradient
      pointerEvents="none"
      colors={isTop ? [color, color, `${color}8C`, `${color}00`] : [`${color}00`, `${color}8C`, color, color]}
      locations={isTop ? [0, solid, middle, 1] : [0, 1 - middle, 1 - solid, 1]}
      style={{ position: "absolute", left: 0, right: 0, [placement]: 0, height: height + EDGE_SCRIM_FADE }}
    />
  );
}
