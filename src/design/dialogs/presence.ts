import { useEffect, useState } from "react";
import { useSharedValue, withTiming, type SharedValue } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

import { EASE_OUT } from "../theme/motion";

type Presence<Props> = {
  /** What to draw: while it leaves, as it was last. */
  shown: Props;
  isPresent: boolean;
  /** On its way out. */
  isLeaving: boolean;
  /** Another number each time it opens, so that what it holds can start afresh. */
  opening: number;
  /** From 0, away, to 1, there. */
  progress: SharedValue<number>;
};

/** Keeps what is no longer wanted on the screen until it has left it. */
export function usePresence<Props>(props: Props, isOpen: boolean, enterMs: number, leaveMs: number): Presence<Props> {
  const progress = useSharedValue(0);
  const [{ wasOpen, isPresent, opening }, setPhase] = useState({ wasOpen: false, isPresent: false, opening: 0 });
  const [shown, setShown] = useState(props);
  if (isOpen && shown !== props) setShown(props);
  if (isOpen !== wasOpen) {
    setPhase({ wasOpen: isOpen, isPresent: isOpen || isPresent, opening: isOpen ? opening + 1 : opening });
  }

  useEffect(() => {
    const leave = () => setPhase((phase) => ({ ...phase, isPresent: phase.wasOpen }));
    const timing = { duration: isOpen ? enterMs : leaveMs, easing: EASE_OUT };
    progress.set(
      withTiming(isOpen ? 1 : 0, timing, (isFinished) => {
        "worklet";
        if (isFinished && !isOpen) scheduleOnRN(leave);
      }),
    );
  }, [isOpen, enterMs, leaveMs, progress]);

  return { shown, isPresent, isLeaving: isPresent && !isOpen, opening, progress };
}
