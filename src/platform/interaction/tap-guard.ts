import type { ViewProps } from "react-native";

import { isTapIntended } from "./accidental-taps";

const GUARD: ViewProps = {
  // Returning true takes the touch away from the views inside. Presses of screen readers send no touch, so they pass.
  onStartShouldSetResponderCapture: ({ target, nativeEvent }) =>
    !isTapIntended(target, nativeEvent.pageX, nativeEvent.pageY, performance.now()),
};

/** Props of the app's outermost view, which drop accidental taps everywhere in it. */
export const useTapGuard = (): ViewProps => GUARD;
