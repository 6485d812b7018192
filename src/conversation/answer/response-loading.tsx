/*
 * Shows a dot matrix and a shimmering text while an answer is awaited, announced as a progress bar
 * with its own label.
 */
import Animated, { type CSSAnimationProperties } from "react-native-reanimated";

import { DotMatrix } from "@/design/effects/dot-matrix";
import { ShimmerText } from "@/design/effects/shimmer";
import { useThemeColor } from "@/design/theme/colors";
import { useText } from "@/i18n";

/**
 * Without a `to` keyframe, the animation ends at the view's own opacity, so it fades from 0 to
 * fully visible in 160 milliseconds.
 */
const FADE_IN = {
  animationName: { from: { opacity: 0 } },
  animationDuration: 160,
} satisfies CSSAnimationProperties;

/** Stands in for an answer of which nothing has arrived yet. */
export function ResponseLoadingSkeleton() {
  const t = useText();
  const tint = useThemeColor("foreground");
  return (
    <Animated.View
      style={FADE_IN}
      className="flex-row items-center gap-2 py-1"
      role="progressbar"
      aria-label={t("chat.assistant.zephalThinking")}
    >
      <DotMatrix size={18} tint={tint} />
      <ShimmerText variant="footnote">{t("chat.assistant.thinking")}</ShimmerText>
    </Animated.View>
  );
}
