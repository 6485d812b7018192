import { useEffect, useState } from "react";
import { View } from "react-native";
import Animated, {
  type DerivedValue,
  interpolateColor,
  ReduceMotion,
  type SharedValue,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from "react-native-reanimated";
import { useCSSVariable } from "uniwind";

import { useAuth } from "@/api/session";
import { claimMagicMoment, useMagicMoment } from "@/models/magic-moment";
import { useAppColorScheme } from "@/design/theme/appearance";
import { NEW_TEXT_VIOLET, useThemeColor } from "@/design/theme/colors";
import { EASE_IN_OUT_CUBIC, EASE_OUT_CUBIC, LINEAR } from "@/design/theme/motion";
import { useReducedMotion } from "@/design/theme/reduced-motion";
import { useInterfaceLanguage, useText } from "@/i18n";
import { GradientText } from "@/platform/drawing/gradient-text";
import { useNow } from "@/utils/clock";
import { useIsSplashDone } from "@/utils/splash-state";

import { FitToWidth, type FittedFont } from "./fit-to-width";
import { firstNameOf, chooseGreeting, greetingElements, NAME_MARKER, groupIntoWords } from "./greeting";

const CLOCK_DELAY = 80;
/** The share of the animation that one word takes. */
const WORD_SPAN = 0.5;
/** The share of that in which the word moves into place; then its accent colour fades. */
const LANDING_SHARE = 0.35;
const NAME_COLORS = {
  light: { settled: ["#9333EA", "#6B21A8"], accent: "#A855F7" },
  dark: { settled: ["#D8B4FE", "#A855F7"], accent: "#F3E8FF" },
} as const;

const FULL_MOTION = { duration: 1800, stagger: 0.08, rise: 12 };
const REDUCED_MOTION = { duration: 1300, stagger: 0, rise: 0 };

/** When the third word starts, and when its animation is over. Other animations of an empty chat wait for these. */
export const GREETING_LAST_WORD_MS = CLOCK_DELAY + 2 * FULL_MOTION.stagger * FULL_MOTION.duration;
export const GREETING_SETTLED_MS = GREETING_LAST_WORD_MS + WORD_SPAN * FULL_MOTION.duration;

const MAX_FONT_SIZE = 28;
const MIN_FONT_SIZE = 19;
const LINE_HEIGHT_RATIO = 34 / 28;

function easeOut(x: number): number {
  "worklet";
  return 1 - (1 - x) ** 3;
}

type GreetingAnimation = { clock: SharedValue<number>; flash: SharedValue<number>; stagger: number; rise: number };
type WordProps = { text: string; index: number; font: FittedFont; animation: GreetingAnimation };

/** The style that moves a word into place, and how much of the accent colour it shows, from 0 to 1. */
function useWordAnimation({ clock, flash, stagger, rise }: GreetingAnimation, index: number) {
  const progress = useDerivedValue(() => {
    const elapsed = (clock.get() - index * stagger) / WORD_SPAN;
    return Math.min(1, Math.max(0, elapsed));
  });
  const accent: DerivedValue<number> = useDerivedValue(() => {
    const fading = easeOut(Math.max(0, (progress.get() - LANDING_SHARE) / (1 - LANDING_SHARE)));
    return Math.max(1 - fading, flash.get());
  });
  const landing = useAnimatedStyle(() => {
    const landed = easeOut(Math.min(1, progress.get() / LANDING_SHARE));
    return { opacity: landed, transform: [{ translateY: (1 - landed) * rise }] };
  });
  return { accent, landing };
}

function Word({ text, index, font, animation }: WordProps) {
  const foreground = useThemeColor("foreground");
  const { accent, landing } = useWordAnimation(animation, index);
  const color = useAnimatedStyle(() => ({
    color: interpolateColor(accent.get(), [0, 1], [foreground, NEW_TEXT_VIOLET]),
  }));
  return (
    <Animated.Text className="font-sans web:whitespace-pre" style={[font, landing, color]}>
      {text}
    </Animated.Text>
  );
}

function BrandName({ text, index, font, animation }: WordProps) {
  const colors = NAME_COLORS[useAppColorScheme()];
  const fontFamily = String(useCSSVariable("--font-sans"));
  const { accent, landing } = useWordAnimation(animation, index);
  return (
    <Animated.View className="shrink" style={landing}>
      <GradientText
        style={{ ...font, fontFamily }}
        colors={colors.settled}
        cover={{ color: colors.accent, opacity: accent }}
      >
        {text}
      </GradientText>
    </Animated.View>
  );
}

/** Plays the greeting once the splash screen is gone. Switching magic on shows the accent colour again for a moment. */
function useGreetingAnimation(): GreetingAnimation {
  const { duration, stagger, rise } = useReducedMotion() ? REDUCED_MOTION : FULL_MOTION;
  const isSplashDone = useIsSplashDone();
  const { token } = useMagicMoment();
  const clock = useSharedValue(0);
  const flash = useSharedValue(0);

  useEffect(() => {
    if (!isSplashDone) return;
    const timing = { duration, easing: LINEAR, reduceMotion: ReduceMotion.Never };
    clock.set(withDelay(CLOCK_DELAY, withTiming(1, timing), ReduceMotion.Never));
  }, [clock, duration, isSplashDone]);

  useEffect(() => {
    if (!claimMagicMoment(token)) return;
    flash.set(0);
    flash.set(
      withSequence(
        withTiming(1, { duration: 500, easing: EASE_OUT_CUBIC }),
        withTiming(0, { duration: 1200, easing: EASE_IN_OUT_CUBIC }),
      ),
    );
  }, [flash, token]);

  return { clock, flash, stagger, rise };
}

function Greeting({ firstName }: { firstName?: string }) {
  const t = useText();
  const [random] = useState(Math.random);
  const { band, variant } = chooseGreeting(firstName, new Date(useNow()).getHours(), random);
  const animation = useGreetingAnimation();
  const elements = greetingElements(t(`chat.greeting.${band}.${variant}`, { name: NAME_MARKER }), firstName);
  const line = (font: FittedFont) =>
    groupIntoWords(elements).map((word) => {
      const pieces = word.map((element) => {
        const { text, isName } = element;
        const Piece = isName ? BrandName : Word;
        const index = elements.indexOf(element);
        return <Piece key={`${index} ${text}`} text={text} index={index} font={font} animation={animation} />;
      });
      if (pieces.length === 1) return pieces[0];
      return (
        <View key={pieces[0]?.key} className="max-w-full flex-row items-baseline">
          {pieces}
        </View>
      );
    });
  return (
    // Screen readers read the greeting as one text. Otherwise they would read each word, and the name twice.
    <View accessible role="heading" aria-label={elements.map(({ text }) => text).join("")} className="w-full px-4">
      {elements.some(({ isName }) => isName) ? (
        <FitToWidth maxFontSize={MAX_FONT_SIZE} minFontSize={MIN_FONT_SIZE} lineHeightRatio={LINE_HEIGHT_RATIO}>
          {line}
        </FitToWidth>
      ) : (
        <View className="flex-row flex-wrap items-baseline justify-center">
          {line({ fontSize: MAX_FONT_SIZE, lineHeight: MAX_FONT_SIZE * LINE_HEIGHT_RATIO })}
        </View>
      )}
    </View>
  );
}

/** Greets the user on an empty chat. Its words appear one after another. */
export function ChatGreeting() {
  const isKnown = useAuth(({ state }) => state.kind !== "booting" && state.kind !== "authenticating");
  const displayName = useAuth(({ state }) => ("user" in state ? state.user.displayName : null));
  const language = useInterfaceLanguage();
  return isKnown ? <Greeting firstName={firstNameOf(displayName, language)} /> : null;
}
