import * as LaunchScreen from "expo-splash-screen";
import { useEffect, useRef, useState } from "react";
import { View } from "react-native";
import Animated, {
  interpolateColor,
  ReduceMotion,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withDelay,
  withTiming,
  type SharedValue,
} from "react-native-reanimated";

import { useAppColorScheme, type AppColorScheme } from "@/design/theme/appearance";
import { NEW_TEXT_VIOLET } from "@/design/theme/colors";
import { EASE_IN_OUT, EASE_IN_OUT_FN, EASE_OUT_FN, LINEAR } from "@/design/theme/motion";
import { useSplashLanding } from "@/utils/splash-state";

import { LETTER_COLOR, LETTER_TYPE, LETTERS, Logo, LOGO_WIDTH } from "./lockup";

/** The steps of the animation, in milliseconds. */
type SplashMotion = {
  /** Between the first layout and the first movement. */
  hold: number;
  /** How long the logo moves aside and shrinks. */
  travel: number;
  /** How long one letter rises. */
  letter: number;
  /** Between one letter's start and the next. */
  stagger: number;
  /** How long logo and name stand still before the splash may end. */
  settle: number;
  /** How long logo and name move to their place on the login screen. */
  glide: number;
};

const SPLASH_MOTION: SplashMotion = {
  hold: 90,
  travel: 500,
  letter: 500,
  stagger: 40,
  settle: 420,
  glide: 520,
};

const SPLASH_MOTION_REDUCED: SplashMotion = {
  hold: 90,
  travel: 250,
  letter: 250,
  stagger: 0,
  settle: 360,
  glide: 200,
};

const FADE_MS = 250;

/** From the first movement until the logo and all letters are in place. */
const introDuration = ({ travel, letter, stagger }: SplashMotion, letters: number): number =>
  Math.max(travel, stagger * (letters - 1) + letter);

const LAUNCH_LOGO_WIDTH = 150;
const START_SCALE = LAUNCH_LOGO_WIDTH / LOGO_WIDTH;
const LETTER_RISE = 12;
const BACKGROUND: Record<AppColorScheme, string> = { light: "#ffffff", dark: "#000000" };

// Keeps the system's launch screen until the logo is drawn in the same place.
void LaunchScreen.preventAutoHideAsync();

export type AnimatedSplashProps = {
  /** The screen beneath is ready to be shown. */
  ready: boolean;
  /** That screen is the login screen, to whose logo the splash's own moves. */
  toLogin: boolean;
  onFinish: () => void;
};

export function AnimatedSplash({ ready, toLogin, onFinish }: AnimatedSplashProps) {
  const scheme = useAppColorScheme();
  // Reanimated's hook, because React Native's setting isn't known yet in the first frame.
  const motion = useReducedMotion() ? SPLASH_MOTION_REDUCED : SPLASH_MOTION;
  const landing = useSplashLanding();
  const overlay = useRef<View>(null);
  const [center, setCenter] = useState<number>();
  const [rowWidth, setRowWidth] = useState(0);
  const [isIntroDone, setIntroDone] = useState(false);
  const elapsed = useSharedValue(0);
  const rise = useSharedValue(0);
  const fade = useSharedValue(1);

  useEffect(() => {
    if (rowWidth === 0 || isIntroDone) return;
    const length = introDuration(motion, LETTERS.length);
    const start = setTimeout(
      () => elapsed.set(withTiming(length, { duration: length, easing: LINEAR, reduceMotion: ReduceMotion.Never })),
      motion.hold,
    );
    const end = setTimeout(() => setIntroDone(true), motion.hold + length + motion.settle);
    return () => {
      clearTimeout(start);
      clearTimeout(end);
    };
  }, [rowWidth, isIntroDone, motion, elapsed]);

  useEffect(() => {
    if (!isIntroDone || !ready) return;
    const glide = toLogin ? motion.glide : 0;
    if (toLogin) {
      if (landing === undefined || center === undefined) return;
      const easing = EASE_OUT_FN;
      rise.set(withTiming(landing - center, { duration: glide, easing, reduceMotion: ReduceMotion.Never }));
    }
    fade.set(
      withDelay(
        glide,
        withTiming(0, { duration: FADE_MS, easing: EASE_IN_OUT, reduceMotion: ReduceMotion.Never }),
        ReduceMotion.Never,
      ),
    );
    const end = setTimeout(onFinish, glide + FADE_MS);
    return () => clearTimeout(end);
  }, [isIntroDone, ready, toLogin, landing, center, motion, rise, fade, onFinish]);

  const overlayStyle = useAnimatedStyle(() => ({ opacity: fade.get() }));
  const rowStyle = useAnimatedStyle(() => ({ transform: [{ translateY: rise.get() }] }));
  const logoStyle = useAnimatedStyle(() => {
    const progress = EASE_OUT_FN(Math.min(1, elapsed.get() / motion.travel));
    return {
      // Its place depends on the row's width.
      opacity: rowWidth === 0 ? 0 : 1,
      transform: [
        { translateX: ((1 - progress) * (rowWidth - LOGO_WIDTH)) / 2 },
        { scale: START_SCALE + progress * (1 - START_SCALE) },
      ],
    };
  });

  return (
    <Animated.View
      className="absolute inset-0 items-center justify-center"
      style={[{ zIndex: 100, pointerEvents: "none", backgroundColor: BACKGROUND[scheme] }, overlayStyle]}
      importantForAccessibility="no-hide-descendants"
    >
      <View
        ref={overlay}
        className="absolute inset-0"
        onLayout={() => overlay.current?.measureInWindow((x, y, width, height) => setCenter(y + height / 2))}
      />
      <Animated.View
        className="flex-row items-center"
        style={rowStyle}
        onLayout={({ nativeEvent }) => setRowWidth(nativeEvent.layout.width)}
      >
        <Animated.View className="mr-0.5" style={logoStyle}>
          <Logo onShown={LaunchScreen.hide} />
        </Animated.View>
        {LETTERS.map((letter, index) => (
          <Letter
            key={letter + index}
            letter={letter}
            start={index * motion.stagger}
            duration={motion.letter}
            elapsed={elapsed}
            scheme={scheme}
          />
        ))}
      </Animated.View>
    </Animated.View>
  );
}

type LetterProps = {
  letter: string;
  /** In milliseconds after the first movement. */
  start: number;
  duration: number;
  elapsed: SharedValue<number>;
  scheme: AppColorScheme;
};

function Letter({ letter, start, duration, elapsed, scheme }: LetterProps) {
  const style = useAnimatedStyle(() => {
    const progress = EASE_IN_OUT_FN(Math.min(1, Math.max(0, (elapsed.get() - start) / duration)));
    return {
      opacity: progress,
      color: interpolateColor(progress, [0, 1], [NEW_TEXT_VIOLET, LETTER_COLOR[scheme]]),
      transform: [{ translateY: LETTER_RISE * (1 - progress) }, { scale: 0.92 + 0.08 * progress }],
    };
  });
  return (
    <Animated.Text allowFontScaling={false} style={[LETTER_TYPE, style]}>
      {letter}
    </Animated.Text>
  );
}
