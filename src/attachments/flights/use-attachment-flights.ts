import { useEffect, useRef, useState } from "react";
import { useSharedValue, withSpring } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

import type { PendingImage } from "@/chat/staged/staged-items";
import { useChatSession, useStagedItems } from "@/chat/store/chat-provider";
import { useConversationContext } from "@/conversation/conversation-context";
import { SPRING } from "@/design/theme/motion";

/** A photo on its way from the sheet into the composer's strip. */
export type Flight = {
  /** The id is the photo's local file. */
  photo: { id: string };
  /** Its place in the strip. */
  slot: number;
  from: { x: number; y: number; w: number; h: number };
  fromRadius?: number;
};

type Panel = { collapsePanel: () => void; resetPanel: () => void };

/** A photo that takes longer to show doesn't hold up the flight. */
const LONGEST_WAIT_MS = 500;
/** By then a flight has landed, whatever became of its animation. */
const LANDED_MS = 1200;

/** Stages photos by flying them into the composer. Also opens the strip while there are any, and closes it. */
export function useAttachmentFlights({ collapsePanel, resetPanel }: Panel) {
  const { staged } = useChatSession();
  const attachments = useStagedItems(({ images }) => images);
  const { composerStrip: strip } = useConversationContext();
  const attach = useSharedValue(0);
  const [flights, setFlights] = useState<readonly Flight[]>([]);
  const [isAloft, setAloft] = useState(false);
  /** Starts the flight, once. */
  const launch = useRef<() => void>(undefined);
  /** Set while there are flights. */
  const deadline = useRef<ReturnType<typeof setTimeout>>(undefined);

  const hasPhotos = attachments.length > 0;
  useEffect(() => strip.set(withSpring(hasPhotos ? 1 : 0, SPRING.strip)), [hasPhotos, strip]);
  useEffect(() => () => clearTimeout(deadline.current), []);

  function settle() {
    if (deadline.current === undefined) return;
    clearTimeout(deadline.current);
    deadline.current = undefined;
    setFlights([]);
    setAloft(false);
    attach.set(0);
    resetPanel();
  }

  /** For the first photo that shows: until then they lie unseen over the panel, so that nothing dark comes between. */
  const takeOff = () => launch.current?.();

  function attachAndLeave(next: readonly Flight[], photos: PendingImage[]) {
    if (next.length === 0) return;
    setFlights(next);
    staged.getState().addPending(photos);
    launch.current = () => {
      launch.current = undefined;
      setAloft(true);
      collapsePanel();
      clearTimeout(deadline.current);
      deadline.current = setTimeout(settle, LANDED_MS);
      const land = (isFinished?: boolean) => {
        "worklet";
        if (isFinished) scheduleOnRN(settle);
      };
      attach.set(withSpring(1, SPRING.attach, land));
    };
    clearTimeout(deadline.current);
    deadline.current = setTimeout(takeOff, LONGEST_WAIT_MS);
  }

  return { attachments, flights, isFlying: flights.length > 0, isAloft, takeOff, attach, strip, attachAndLeave };
}
