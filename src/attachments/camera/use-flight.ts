import { useEffect, useRef, useState } from "react";
import { useSharedValue, withSpring, type SharedValue } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

import type { PendingImage } from "@/chat/staged/staged-items";
import { useChatSession, useStagedItems } from "@/chat/store/chat-provider";
import { useConversationContext } from "@/conversation/conversation-context";
import { SPRING } from "@/design/theme/motion";

/** The animation that moves a new photo from the camera into the composer's strip. */
export type Flight = {
  /** The one on its way. */
  photo: PendingImage | undefined;
  /** The photo is moving. Until then it lies exactly over the camera's picture. */
  hasTakenOff: boolean;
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

/** After this time the flight begins even if the photo has not been drawn yet. */
const MAX_TAKE_OFF_DELAY_MS = 500;
/** Ends a flight whose animation was interrupted and so never reports its end. */
const MAX_FLIGHT_MS = 1200;

export function useFlight({ collapseForLeave, resetAfterLeave }: Panel): Flight {
  const { staged } = useChatSession();
  const progress = useSharedValue(0);
  const [photo, setPhoto] = useState<PendingImage>();
  const [slot, setSlot] = useState(0);
  const [hasTakenOff, setTakenOff] = useState(false);
  const pendingTakeOff = useRef<() => void>(undefined);
  /** Set during a flight. */
  const deadline = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(deadline.current), []);

  function land() {
    if (deadline.current === undefined) return;
    clearTimeout(deadline.current);
    deadline.current = undefined;
    setPhoto(undefined);
    setTakenOff(false);
    progress.set(0);
    resetAfterLeave();
  }

  /** Called once the photo is drawn. Taking off earlier would show the black ground behind the camera's picture. */
  const takeOff = () => pendingTakeOff.current?.();

  function begin(next: PendingImage) {
    setPhoto(next);
    setSlot(staged.getState().images.length);
    staged.getState().addPending([next]);
    pendingTakeOff.current = () => {
      pendingTakeOff.current = undefined;
      setTakenOff(true);
      collapseForLeave();
      clearTimeout(deadline.current);
      deadline.current = setTimeout(land, MAX_FLIGHT_MS);
      const onRest = (isFinished?: boolean) => {
        "worklet";
        if (isFinished) scheduleOnRN(land);
      };
      progress.set(withSpring(1, SPRING.attach, onRest));
    };
    clearTimeout(deadline.current);
    deadline.current = setTimeout(takeOff, MAX_TAKE_OFF_DELAY_MS);
  }

  return { photo, hasTakenOff, slot, progress, begin, takeOff };
}

/** How far the composer's strip of photos is open, from 0 to 1: it opens with the first and closes after the last. */
export function useStripOpening(): SharedValue<number> {
  const hasPhotos = useStagedItems(({ images }) => images.length > 0);
  const { composerStrip: strip } = useConversationContext();
  useEffect(() => strip.set(withSpring(hasPhotos ? 1 : 0, SPRING.strip)), [hasPhotos, strip]);
  return strip;
}
