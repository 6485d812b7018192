import {
  useAnimatedReaction,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
  withTiming,
  type SharedValue,
} from "react-native-reanimated";

import { COMPOSER_SCRIM_FADE } from "@/design/effects/scrims";
import { COMPOSER } from "@/design/theme/chat-sizes";
import { EASE_OUT } from "@/design/theme/motion";

import { BOTTOM_GAP, EMPTY_STATE_LIFT, FIRST_COMPOSER_HEIGHT, SCROLL_BUTTON_GAP } from "./geometry";

const BUTTON_FADE_MS = 200;
const COMPOSER_FADE_MS = 150;

type FloatingStylesOptions = {
  bottomInset: number;
  /** The height of the composer with its strip. */
  floatingHeight: SharedValue<number>;
  keyboardLift: SharedValue<number>;
  isScrollButtonShown: boolean;
  isEmpty: boolean;
  /** The composer is hidden while a sent prompt is edited. */
  isEditing: boolean;
};

/** The styles of the views over the end of the list, which move up with the keyboard. */
export function useFloatingStyles({
  bottomInset,
  floatingHeight,
  keyboardLift,
  isScrollButtonShown,
  isEmpty,
  isEditing,
}: FloatingStylesOptions) {
  const buttonProgress = useDerivedValue(() =>
    withTiming(isScrollButtonShown ? 1 : 0, { duration: BUTTON_FADE_MS, easing: EASE_OUT }),
  );
  const promptInputStyle = useAnimatedStyle(() => ({
    bottom: bottomInset,
    transform: [{ translateY: -keyboardLift.get() }],
  }));
  const scrollButtonStyle = useAnimatedStyle(() => ({
    bottom: floatingHeight.get() + bottomInset - COMPOSER.marginBottom + SCROLL_BUTTON_GAP,
    opacity: buttonProgress.get(),
    transform: [{ translateY: -keyboardLift.get() }, { scale: 0.92 + 0.08 * buttonProgress.get() }],
  }));
  const scrimStyle = useAnimatedStyle(() => ({
    height: floatingHeight.get() + bottomInset + COMPOSER_SCRIM_FADE,
    opacity: withTiming(isEditing ? 0 : 1, { duration: COMPOSER_FADE_MS }),
    transform: [{ translateY: -keyboardLift.get() }],
  }));
  /** Follows the composer only in an empty chat: when a prompt is sent, the greeting must fade out where it is. */
  const composerHeightBelowGreeting = useSharedValue(FIRST_COMPOSER_HEIGHT);
  useAnimatedReaction(
    () => floatingHeight.get(),
    (height) => {
      if (isEmpty) composerHeightBelowGreeting.set(height);
    },
    [isEmpty],
  );
  const emptyStateStyle = useAnimatedStyle(() => ({
    paddingBottom: composerHeightBelowGreeting.get() + bottomInset + BOTTOM_GAP,
    transform: [{ translateY: -EMPTY_STATE_LIFT - keyboardLift.get() / 2 }],
  }));
  return { promptInputStyle, scrollButtonStyle, scrimStyle, emptyStateStyle };
}
