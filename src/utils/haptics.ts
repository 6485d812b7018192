import { playHaptic, type HapticConstant } from "@/platform/device/haptics";
import { watchReduceMotion } from "@/platform/device/reduce-motion";

import { useChatPreferences } from "./chat-preferences";

const SPACING_MS = 60;
const ENGAGE_TICK_MS = 90;
const MAX_THINKING_PULSES = 5;
const THINKING_PULSES: readonly HapticConstant[] = ["Virtual_Key", "Context_Click", "Long_Press"];

let lastPlayedAt = -Infinity;
let isMotionReduced = false;
let thinkingPulses = 0;

watchReduceMotion((isReduced) => {
  isMotionReduced = isReduced;
});

type GateOptions = {
  /** Doesn't answer a touch, so it respects the reduce-motion setting. */
  isAmbient?: boolean;
  /** The least time since the last haptic, in milliseconds. */
  spacing?: number;
};

/** Every haptic of the app goes through here, so that the user's settings and the spacing hold for all. */
function play(constant: HapticConstant, { isAmbient = false, spacing = SPACING_MS }: GateOptions = {}): void {
  if (!useChatPreferences.getState().haptics) return;
  if (isAmbient && isMotionReduced) return;
  const now = performance.now();
  if (now - lastPlayedAt < spacing) return;
  lastPlayedAt = now;
  // Rejects on devices that can't play this constant.
  playHaptic(constant).catch(() => {});
}

export const hapticSelect = (): void => play("Clock_Tick");
export const hapticTap = (): void => play("Confirm");
export const hapticPress = (): void => play("Long_Press");
export const hapticSuccess = (): void => play("Confirm");
export const hapticFail = (): void => play("Reject");

/** Two beats, as when something locks into place. */
export function hapticEngage(): void {
  play("Confirm");
  setTimeout(() => play("Clock_Tick"), ENGAGE_TICK_MS);
}

/** While an answer is awaited, five times at most. */
export function hapticThinkingPulse(level: number): void {
  if (thinkingPulses >= MAX_THINKING_PULSES) return;
  thinkingPulses += 1;
  play(THINKING_PULSES[level] ?? "Clock_Tick", { isAmbient: true });
}

/** The haptics of one chat turn, from the prompt to the finished answer. */
export type TurnHaptics = {
  waiting: () => void;
  arrived: () => void;
  settled: () => void;
  stopped: () => void;
  failed: () => void;
  /** Silences the turn for good. */
  cancel: () => void;
};

export function createTurnHaptics(): TurnHaptics {
  let isActive = true;
  let hasArrived = false;

  function end(constant: HapticConstant, options?: GateOptions) {
    if (!isActive) return;
    thinkingPulses = 0;
    play(constant, options);
  }

  return {
    waiting: () => {
      thinkingPulses = 0;
    },
    arrived: () => {
      if (!isActive || hasArrived) return;
      hasArrived = true;
      play("Confirm");
    },
    settled: () => end("Confirm", { spacing: 0 }),
    stopped: () => end("Confirm"),
    failed: () => end("Reject"),
    cancel: () => {
      isActive = false;
      thinkingPulses = 0;
    },
  };
}
