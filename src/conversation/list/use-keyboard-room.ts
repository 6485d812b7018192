import { useState } from "react";
import { useKeyboardHandler } from "react-native-keyboard-controller";
import { useDerivedValue, useSharedValue, type SharedValue } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

export type KeyboardRoom = {
  /** How far the keyboard reaches above the safe area, frame by frame. */
  keyboardLift: SharedValue<number>;
  /** From 0, closed, to 1, open. */
  keyboardProgress: SharedValue<number>;
  /** What the list leaves free at its end. It changes once when the keyboard opens and once when it has closed. */
  keyboardInset: number;
};

/** `onOpen` is told when the list makes room for the keyboard; `isRoomFixed` keeps it from doing so. */
export function useKeyboardRoom(bottomInset: number, isRoomFixed: boolean, onOpen: () => void): KeyboardRoom {
  const height = useSharedValue(0);
  const keyboardProgress = useSharedValue(0);
  const [openHeight, setOpenHeight] = useState(0);

  function makeRoom(keyboardHeight: number) {
    if (keyboardHeight > 0 && isRoomFixed) return;
    setOpenHeight(keyboardHeight);
    if (keyboardHeight > 0) onOpen();
  }

  useKeyboardHandler(
    {
      onStart: (event) => {
        "worklet";
        if (event.height > 0) scheduleOnRN(makeRoom, event.height);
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
        if (event.height === 0) scheduleOnRN(makeRoom, 0);
      },
    },
    [makeRoom],
  );

  const keyboardLift = useDerivedValue(() => Math.max(bottomInset, Math.abs(height.get())) - bottomInset);
  return { keyboardLift, keyboardProgress, keyboardInset: Math.max(bottomInset, openHeight) };
}
