import { useEffect, useState } from "react";

import type { VideoConsent } from "@/chat/parts/message-part";
import { formatSeconds } from "@/utils/clock";

/** What the user makes of a proposed video. */
export type VideoChoices = { prompt: string; duration: number; aspectRatio: string; hasSound: boolean };

export const LEAST_PROMPT_LENGTH = 30;

export const proposedChoices = ({ prompt, defaultDuration, defaultAspectRatio }: VideoConsent): VideoChoices => ({
  prompt,
  duration: defaultDuration,
  aspectRatio: defaultAspectRatio,
  hasSound: false,
});

/** However much white space there is between two words, it counts as one character. */
export const isLongEnough = (prompt: string): boolean =>
  prompt.trim().replace(/\s+/g, " ").length >= LEAST_PROMPT_LENGTH;

export const costOf = (
  { creditCostWithAudio, creditCostWithoutAudio }: VideoConsent,
  { duration, hasSound }: VideoChoices,
): number => (hasSound ? creditCostWithAudio : creditCostWithoutAudio) * duration;

/** "1:05"; a second that has begun counts as a whole one. */
export const formatTimeLeft = (milliseconds: number): string => formatSeconds(Math.ceil(milliseconds / 1000));

const TICK_MS = 1000;

/** The milliseconds until then, told anew every second while it is counted. */
export function useTimeLeft(deadline: number, isCounting: boolean): number {
  const [left, setLeft] = useState(() => Math.max(0, deadline - Date.now()));
  const isRunning = isCounting && left > 0;
  useEffect(() => {
    if (!isRunning) return;
    const timer = setInterval(() => setLeft(Math.max(0, deadline - Date.now())), TICK_MS);
    return () => clearInterval(timer);
  }, [deadline, isRunning]);
  return left;
}
