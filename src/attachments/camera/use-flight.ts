import { useEffect, useRef, useState } from "react";
import { useSharedValue, withSpring, type SharedValue } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

import type { PendingImage } from "@/chat/staged/staged-items";
import { useChatSession, useStagedItems } from "@/chat/store/chat-provider";
import { useConversationContext } from "@/conversation/conversation-context";
import { SPRING } from "@/design/theme/motion";

/** The way of a photo from the panel into the composer's strip. */
export type Flight = {
  /** The one on its way. */
  photo: PendingImage | undefined;
  /** It has taken off, and lies no longer over the panel. */
  isAloft: boolean;
  /** Its place in the strip. */
  slot: number;
  /** From 0 to 1. */
  progress: SharedValue<number>;
  /** Stages the photo and has it fly. */
  begin: (photo: PendingImage) => void;
  /** Starts the flight, once. */
  takeOff: () => void;
};

type Panel = { collapseForLeave: () => void; resetAfterLeave: () => void };

/** A photo that takes longer to show doesn't hold up the flight. */
const LONGEST_WAIT_MS = 500;
/** By then a flight has landed, whatever became of its animation. */
const LANDED_MS = 1200;

export function useFlight({ collapseForLeave, resetAfterLeave }: Panel): Flight {
  const { staged } = useChatSession();
  const progress = useSharedValue(0);
  const [photo, setPhoto] = useState<PendingImage>();
  const [slot, setSlot] = useState(0);
  const [isAloft, setAloft] = useState(false);
  const launch = useRef<() => void>(undefined);
  /** Set during a flight. */
  const deadline = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(deadline.current), []);

  function land() {
    if (deadline.current === undefined) return;
    clearTimeout(deadline.current);
    deadline.current = undefined;
    setPhoto(undefined);
    setAloft(false);
    progress.set(0);
    resetAfterLeave();
  }

  /** For when the photo shows: until then it lies unseen over the panel, so that nothing dark comes between. */
  const takeOff = () => launch.current?.();

  function begin(next: PendingImage) {
    setPhoto(next);
    setSlot(staged.getState().images.length);
    staged.getState().addPending([next]);
    launch.current = () => {
      launch.current = undefined;
      setAloft(true);
      collapseForLeave();
      clearTimeout(deadline.current);
      deadline.current = setTimeout(land, LANDED_MS);
      const rest = (isFinished?: boolean) => {
        "worklet";
        if (isFinished) scheduleOnRN(land);
      };
      progress.set(withSpring(1, SPRING.attach, rest));
    };
    clearTimeout(deadline.current);
    deadline.current = setTimeout(takeOff, LONGEST_WAIT_MS);
  }

  return { photo, isAloft, slot, progress, begin, takeOff };
}

/** How far the composer's strip of photos is open, from 0 to 1: it opens with the first and closes after the last. */
export function useStripOpening(): SharedValue<number> {
  const hasPhotos = useStagedItems(({ images }) => images.length > 0);
  const { composerStrip: strip } = useConversationContext();
  useEffect(() => strip.set(withSpring(hasPhotos ? 1 : 0, SPRING.strip)), [hasPhotos, strip]);
  return strip;
}
