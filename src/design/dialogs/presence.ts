import { useEffect, useState } from "react";
import { useSharedValue, withTiming, type SharedValue } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

import { EASE_OUT } from "../theme/motion";

type Presence<Props> = {
  /** The props to draw: while the view leaves, its last ones, because callers clear them as they close it. */
  shown: Props;
  isPresent: boolean;
  /** Closed, but still on screen for its leaving animation. */
  isLeaving: boolean;
  /** Counts how often it was opened. As a key it resets the state of the view inside. */
  openCount: number;
  /** From 0, closed, to 1, open. */
  progress: SharedValue<number>;
};

/** Keeps a closed view mounted until its leaving animation has ended. */
export function usePresence<Props>(props: Props, isOpen: boolean, enterMs: number, leaveMs: number): Presence<Props> {
  const progress = useSharedValue(0);
  const [{ wasOpen, isPresent, openCount }, setPhase] = useState({ wasOpen: false, isPresent: false, openCount: 0 });
  const [shown, setShown] = useState(props);
  if (isOpen && shown !== props) setShown(props);
  if (isOpen !== wasOpen) {
    setPhase({ wasOpen: isOpen, isPresent: isOpen || isPresent, openCount: isOpen ? openCount + 1 : openCount });
  }

  useEffect(() => {
    // An animation takes time even where nothing moves, and most dialogs are never opened.
    if (openCount === 0) return;
    const leave = () => setPhase((phase) => ({ ...phase, isPresent: phase.wasOpen }));
    const timing = { duration: isOpen ? enterMs : leaveMs, easing: EASE_OUT };
    progress.set(
      withTiming(isOpen ? 1 : 0, timing, (isFinished) => {
        "worklet";
        if (isFinished && !isOpen) scheduleOnRN(leave);
      }),
    );
  }, [isOpen, openCount, enterMs, leaveMs, progress]);

  return { shown, isPresent, isLeaving: isPresent && !isOpen, openCount, progress };
}
