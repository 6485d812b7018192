import {
  useAnimatedReaction,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
  withTiming,
  type SharedValue,
} from "react-native-reanimated";

import { COMPOSER } from "@/chat/composer/composer-sizes";
import { COMPOSER_SCRIM_FADE } from "@/design/effects/scrims";
import { EASE_OUT } from "@/design/theme/motion";

import { BOTTOM_GAP, EMPTY_STATE_LIFT, FIRST_COMPOSER_HEIGHT, SCROLL_BUTTON_GAP } from "./geometry";

const BUTTON_FADE_MS = 200;
const COMPOSER_FADE_MS = 150;

type Floor = {
  bottomInset: number;
  /** The composer with its strip. */
  floatingHeight: SharedValue<number>;
  keyboardLift: SharedValue<number>;
  isScrollButtonShown: boolean;
  isEmpty: boolean;
  /** The composer is away meanwhile. */
  isEditing: boolean;
};

/** Places what floats over the end of the list. All of it rises with the keyboard, frame by frame. */
export function useFloatingStyles({
  bottomInset,
  floatingHeight,
  keyboardLift,
  isScrollButtonShown,
  isEmpty,
  isEditing,
}: Floor) {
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
  /** What leaves an empty chat stays where it was, although the composer becomes smaller with the prompt that is sent. */
  const emptyStateFloor = useSharedValue(FIRST_COMPOSER_HEIGHT);
  useAnimatedReaction(
    () => floatingHeight.get(),
    (height) => {
      if (isEmpty) emptyStateFloor.set(height);
    },
    [isEmpty],
  );
  const emptyStateStyle = useAnimatedStyle(() => ({
    paddingBottom: emptyStateFloor.get() + bottomInset + BOTTOM_GAP,
    transform: [{ translateY: -EMPTY_STATE_LIFT - keyboardLift.get() / 2 }],
  }));
  return { promptInputStyle, scrollButtonStyle, scrimStyle, emptyStateStyle };
}
