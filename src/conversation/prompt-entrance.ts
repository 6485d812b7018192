import { Keyframe } from "react-native-reanimated";

import { EASE_OUT, EASE_OUT_EXPO, EASE_OUT_QUAD } from "@/design/theme/motion";

const RECENT_MS = 1500;

/** Only a prompt that was just sent enters with a motion; those of a reopened chat simply stand there. */
export const isRecent = (timestamp: number, now = Date.now()): boolean => now - timestamp < RECENT_MS;

/** The first prompt of a chat rises into the empty screen. */
export const firstPromptEntrance = new Keyframe({
  0: { opacity: 0, transform: [{ translateY: 26 }, { scale: 0.94 }] },
  62: { opacity: 1, transform: [{ translateY: -3 }, { scale: 1.012 }], easing: EASE_OUT_EXPO },
  100: { opacity: 1, transform: [{ translateY: 0 }, { scale: 1 }], easing: EASE_OUT_QUAD },
})
  .delay(110)
  .duration(560);

export const promptEntrance = new Keyframe({
  0: { opacity: 0, transform: [{ translateY: 22 }, { scale: 1.02 }] },
  100: { opacity: 1, transform: [{ translateY: 0 }, { scale: 1 }], easing: EASE_OUT },
}).duration(260);
