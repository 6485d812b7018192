/*
 * Shows a running dictation as a row of volume bars beside a clock. The bars draw the tail of the
 * shared list in voice-levels, whose newest level is last, so new speech enters at the right and
 * moves left. The clock shares no state with them: it counts from the moment it is mounted.
 */
import { useEffect, useState } from "react";
import { View, type ViewStyle } from "react-native";
import Animated, { type CSSStyle, FadeIn, Keyframe } from "react-native-reanimated";

import { Text } from "@/design/text/text";
import { useThemeColor } from "@/design/theme/colors";
import { EASE_OUT } from "@/design/theme/motion";
import { useReducedMotion } from "@/design/theme/reduced-motion";
import { formatSeconds } from "@/utils/clock";

import { WAVEFORM_BARS, useVoiceLevels } from "./voice-levels";

const BAR_WIDTH = 3;
const BAR_GAP = 3;
const WAVEFORM_HEIGHT = 26;
/** The height of a bar for silence. */
const MIN_BAR_HEIGHT = 3;

/** As many bars as fit side by side. */
const barCount = (width: number): number =>
  Math.min(WAVEFORM_BARS, Math.floor((width + BAR_GAP) / (BAR_WIDTH + BAR_GAP)));

const ENTRANCE_MS = 360;
const TICK_MS = 500;

const GROW_FROM_RIGHT = new Keyframe({
  from: { opacity: 0, transform: [{ scaleX: 0.4 }] },
  to: { opacity: 1, transform: [{ scaleX: 1 }], easing: EASE_OUT },
}).duration(ENTRANCE_MS);

const EASED: CSSStyle<ViewStyle> = {
  transitionProperty: ["opacity", "transform"],
  transitionDuration: 110,
  transitionTimingFunction: "ease-out",
};

/**
 * Selects a single slot of the list, so a bar renders again only when the number in its own slot
 * changes. The view keeps its full height and is scaled, which spares a layout pass per level:
 * level 0.5 gives a height of 14.5, a scale of about 0.56.
 */
function Bar({ index, isEased }: { index: number; isEased: boolean }) {
  const color = useThemeColor("foreground");
  const level = useVoiceLevels(({ levels }) => levels[index] ?? 0);
  const height = MIN_BAR_HEIGHT + level * (WAVEFORM_HEIGHT - MIN_BAR_HEIGHT);
  return (
    <Animated.View
      style={[
        { width: BAR_WIDTH, height: WAVEFORM_HEIGHT, borderRadius: BAR_WIDTH / 2, backgroundColor: color },
        { opacity: 0.35 + level * 0.65, transform: [{ scaleY: height / WAVEFORM_HEIGHT }] },
        isEased && EASED,
      ]}
    />
  );
}

function Waveform() {
  const isStill = useReducedMotion();
  // Stays 0 until the first layout reports a width, so no bars are drawn before that.
  const [count, setCount] = useState(0);
  return (
    <View className="flex-1" onLayout={({ nativeEvent }) => setCount(barCount(nativeEvent.layout.width))}>
      <Animated.View
        className="flex-row justify-end"
        style={{ height: WAVEFORM_HEIGHT, gap: BAR_GAP, transformOrigin: "right" }}
        entering={GROW_FROM_RIGHT}
      >
        {Array.from({ length: count }, (_, position) => {
          // Skips the oldest levels that don't fit. A width of 300 holds 50 bars, which read slots
          // 150 to 199.
          const index = WAVEFORM_BARS - count + position;
          return <Bar key={index} index={index} isEased={!isStill} />;
        })}
      </Animated.View>
    </View>
  );
}

function Elapsed() {
  const [start] = useState(() => performance.now());
  const [seconds, setSeconds] = useState(0);
  useEffect(() => {
    // Measured from the start instead of adding up ticks, so late timers cause no drift.
    const timer = setInterval(() => setSeconds(Math.floor((performance.now() - start) / 1000)), TICK_MS);
    return () => clearInterval(timer);
  }, [start]);
  return (
    <Animated.View entering={FadeIn.duration(ENTRANCE_MS)}>
      <Text variant="subhead" tone="muted" style={{ fontVariant: ["tabular-nums"] }}>
        {formatSeconds(seconds)}
      </Text>
    </Animated.View>
  );
}

/** The volume of the last seconds, with the newest bar on the right, and how long the user has been dictating. */
export function VoiceComposerBody() {
  return (
    <View className="flex-1 flex-row items-center gap-3 px-3">
      <Waveform />
      <Elapsed />
    </View>
  );
}
