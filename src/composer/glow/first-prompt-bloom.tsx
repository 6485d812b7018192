/*
 * Plays a light that drops in from above the screen, flares, settles and then breathes until it
 * may leave. One effect starts the entrance and the breathing; a second one waits for the hold to
 * end, fades the light out and reports the end. The outer component then remembers that number as
 * finished and renders nothing until another arrives.
 */
import { LinearGradient } from "expo-linear-gradient";
import { useEffect, useEffectEvent, useState } from "react";
import { StyleSheet, useWindowDimensions, View } from "react-native";
import Animated, {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withRepeat,
  withSequence,
  withSpring,
  withTiming,
} from "react-native-reanimated";

import { mix, EASE_IN_CUBIC, EASE_IN_OUT_SINE, EASE_OUT_CUBIC, SPRING } from "@/design/theme/motion";
import { useAppColorScheme } from "@/design/theme/appearance";
import { useReducedMotion } from "@/design/theme/reduced-motion";

const COLORS = {
  dark: ["rgba(206,150,248,0.615)", "rgba(138,85,248,0.237)", "rgba(138,85,248,0)"],
  light: ["rgba(147,42,243,0.41)", "rgba(127,25,215,0.135)", "rgba(127,25,215,0)"],
} as const;

/** How far above the screen it starts. */
const OVERSCAN = 76;
/** Shares of the window's height. */
const FULL_HEIGHT = 0.4;
const REST_HEIGHT = 0.33;
const REST_BRIGHTNESS = 0.78;
const BOUNCE = 18;
const DIMMEST_BREATH = 0.72;

const FADE_IN_MS = 460;
const TRAVEL_MS = 1150;
const BREATH_MS = 2400;
/**
 * Counted from the end of the delay, like the longest time below: the light doesn't start to fade
 * before this, however early the hold ends.
 */
const SHORTEST_MS = 1250;
const LONGEST_MS = 18_000;
const BREATH_RESET_MS = 280;
const FADE_OUT_MS = 1050;

type FirstPromptBloomProps = {
  /** In ms. */
  delay?: number;
  /** Each new number plays the animation once; 0 doesn't. */
  seq: number;
  /** Keeps the light on until the answer begins. */
  sustain?: boolean;
};

/** A light at the top of the screen, from the first prompt of a chat until its answer begins. */
export function FirstPromptBloom({ delay = 0, seq, sustain = false }: FirstPromptBloomProps) {
  const [finished, setFinished] = useState(0);
  const isStill = useReducedMotion();
  if (seq === 0 || seq === finished || isStill) return null;
  // The key mounts a fresh light for a new number, which resets the shared values, the start time
  // and the release.
  return <Bloom key={seq} delay={delay} isHeld={sustain} onEnd={() => setFinished(seq)} />;
}

function Bloom({ delay, isHeld, onEnd }: { delay: number; isHeld: boolean; onEnd: () => void }) {
  const colors = COLORS[useAppColorScheme()];
  const windowHeight = useWindowDimensions().height;
  const [startedAt] = useState(() => performance.now());
  const [isReleased, setReleased] = useState(false);
  // Lets the timer call the latest callback without being a dependency, so a new function from the
  // parent doesn't restart the exit.
  const end = useEffectEvent(onEnd);
  const opacity = useSharedValue(0);
  const travel = useSharedValue(0);
  /** From 1, tall and bright, to 0, at rest. */
  const flare = useSharedValue(1);
  const bounce = useSharedValue(0);
  const breath = useSharedValue(1);

  useEffect(() => {
    // Bounce and breathing wait until the light has arrived.
    const after = delay + TRAVEL_MS;
    const breathing = withTiming(DIMMEST_BREATH, { duration: BREATH_MS, easing: EASE_IN_OUT_SINE });
    opacity.set(withDelay(delay, withTiming(1, { duration: FADE_IN_MS, easing: EASE_OUT_CUBIC })));
    travel.set(withDelay(delay, withTiming(1, { duration: TRAVEL_MS, easing: EASE_OUT_CUBIC })));
    flare.set(
      withDelay(delay + FADE_IN_MS, withTiming(0, { duration: TRAVEL_MS - FADE_IN_MS, easing: EASE_OUT_CUBIC })),
    );
    bounce.set(withDelay(after, withSequence(withSpring(1, SPRING.bloomIn), withSpring(0, SPRING.bloomOut))));
    // Repeats without end and in both directions, from 1 to 0.72 and back, so it has to be
    // cancelled on unmount.
    breath.set(withDelay(after, withRepeat(breathing, -1, true)));
    // Ends the hold even if the parent never does.
    const release = setTimeout(() => setReleased(true), delay + LONGEST_MS);
    return () => {
      clearTimeout(release);
      cancelAnimation(breath);
    };
  }, [bounce, breath, delay, flare, opacity, travel]);

  const mayLeave = !isHeld || isReleased;
  useEffect(() => {
    if (!mayLeave) return;
    // With a delay of 390 and a hold that ends 900 ms after mounting, 740 ms remain before the
    // fade. If the hold ended late, the fade starts at once.
    const wait = Math.max(0, delay + SHORTEST_MS - (performance.now() - startedAt));
    const leaving = setTimeout(() => {
      // Replaces the endless breathing, so that only the fade changes the brightness from here on.
      breath.set(withTiming(1, { duration: BREATH_RESET_MS }));
      opacity.set(withTiming(0, { duration: FADE_OUT_MS, easing: EASE_IN_CUBIC }));
    }, wait);
    const ending = setTimeout(end, wait + FADE_OUT_MS);
    return () => {
      clearTimeout(leaving);
      clearTimeout(ending);
    };
  }, [breath, delay, mayLeave, opacity, startedAt]);

  const height = Math.round(windowHeight * FULL_HEIGHT) + OVERSCAN;
  // The overscan is part of both heights because the whole view is scaled: for a window of 800 it
  // is 340 / 396, about 0.86.
  const restScale = (windowHeight * REST_HEIGHT + OVERSCAN) / (windowHeight * FULL_HEIGHT + OVERSCAN);
  // At the end of its travel the view's top edge meets the screen's. The bounce is cut off at 0,
  // since a spring that swings below it would push the light down and open a gap above. At rest
  // the brightness varies between 0.78 and about 0.56.
  const light = useAnimatedStyle(() => ({
    opacity: opacity.get() * breath.get() * mix(flare.get(), REST_BRIGHTNESS, 1),
    transform: [
      { translateY: travel.get() * OVERSCAN - Math.max(0, bounce.get()) * BOUNCE },
      { scaleY: mix(flare.get(), restScale, 1) },
    ],
  }));
  return (
    <View className="pointer-events-none absolute inset-0 overflow-hidden">
      <Animated.View
        className="absolute inset-x-0 web:will-change-transform"
        style={[{ height, top: -OVERSCAN, transformOrigin: "top" }, light]}
      >
        <LinearGradient colors={colors} locations={[0, 0.38, 1]} style={StyleSheet.absoluteFill} />
      </Animated.View>
    </View>
  );
}
