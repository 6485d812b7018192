import type { ViewProps } from "react-native";

import { isTapMeant } from "./hurried-taps";

const GUARD: ViewProps = {
  // Whoever answers with yes has the tap. Screen readers press without touching, so nothing holds them back.
  onStartShouldSetResponderCapture: ({ target, nativeEvent }) =>
    !isTapMeant(target, nativeEvent.pageX, nativeEvent.pageY, performance.now()),
};

/** For the view that holds the whole app, with all that opens above it: it keeps taps that something slipped under. */
export const useTapGuard = (): ViewProps => GUARD;
