import { View, type DimensionValue } from "react-native";
import Animated, { type CSSAnimationProperties } from "react-native-reanimated";

import { useReducedMotion } from "@/design/theme/reduced-motion";
import { useText } from "@/i18n";

type Group = { bubble: DimensionValue; lines: DimensionValue[] };

const GROUPS: Group[] = [
  { bubble: "55%", lines: ["100%", "92%", "78%"] },
  { bubble: "70%", lines: ["100%", "85%"] },
  { bubble: "48%", lines: ["90%", "100%", "64%"] },
];

const PULSE = {
  animationName: { from: { opacity: 1 }, to: { opacity: 0.5 } },
  animationDuration: 1000,
  animationDirection: "alternate",
  animationIterationCount: "infinite",
  animationTimingFunction: "ease-in-out",
} satisfies CSSAnimationProperties;

/** Shown while the messages of a chat are loading. */
export function ChatSkeleton() {
  const t = useText();
  const isStill = useReducedMotion();
  return (
    <Animated.View
      style={isStill ? undefined : PULSE}
      className="flex-1"
      role="progressbar"
      aria-label={t("chat.loadingChat")}
    >
      {GROUPS.map(({ bubble, lines }, group) => (
        <View key={group} className="mb-6 gap-2">
          <View className="mb-1 h-11 self-end rounded-2xl bg-foreground/10" style={{ width: bubble }} />
          {lines.map((width, line) => (
            <View key={line} className="h-4 rounded-md bg-foreground/10" style={{ width }} />
          ))}
        </View>
      ))}
    </Animated.View>
  );
}
