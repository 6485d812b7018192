import { useState } from "react";
import { useKeyboardHandler } from "react-native-keyboard-controller";
import { useDerivedValue, useSharedValue, type SharedValue } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

export type KeyboardHeight = {
  /** How far the keyboard reaches above the safe area, in each frame of its animation. */
  keyboardLift: SharedValue<number>;
  /** From 0, closed, to 1, open. */
  keyboardProgress: SharedValue<number>;
  /** The list's padding for the keyboard. It changes once when the keyboard opens and once when it has closed. */
  keyboardInset: number;
};

/** `onOpen` is called when the list gets its padding for the keyboard. With `isInsetFixed` it gets none. */
export function useKeyboardHeight(bottomInset: number, isInsetFixed: boolean, onOpen: () => void): KeyboardHeight {
  const height = useSharedValue(0);
  const keyboardProgress = useSharedValue(0);
  const [openHeight, setOpenHeight] = useState(0);

  function updateInset(keyboardHeight: number) {
    if (keyboardHeight > 0 && isInsetFixed) return;
    setOpenHeight(keyboardHeight);
    if (keyboardHeight > 0) onOpen();
  }

  useKeyboardHandler(
    {
      onStart: (event) => {
        "worklet";
        if (event.height > 0) scheduleOnRN(updateInset, event.height);
      },
      onMove: (event) => {
        "worklet";
        height.set(event.height);
        keyboardProgress.set(event.progress);
      },
      onInteractive: (event) => {
        "worklet";
        height.set(event.height);
        keyboardProgress.set(event.progress);
      },
      onEnd: (event) => {
        "worklet";
        height.set(event.height);
        keyboardProgress.set(event.progress);
        if (event.height === 0) scheduleOnRN(updateInset, 0);
      },
    },
    [updateInset],
  );

  const keyboardLift = useDerivedValue(() => Math.max(bottomInset, Math.abs(height.get())) - bottomInset);
  return { keyboardLift, keyboardProgress, keyboardInset: Math.max(bottomInset, openHeight) };
}
