import { useEffect, useState } from "react";

import type { VideoConsent } from "@/chat/parts/message-part";
import { formatSeconds } from "@/utils/clock";

/** The details of a proposed video, as the user has changed them. */
export type VideoChoices = { prompt: string; duration: number; aspectRatio: string; hasSound: boolean };

export const MIN_PROMPT_LENGTH = 30;

export const proposedChoices = ({ prompt, defaultDuration, defaultAspectRatio }: VideoConsent): VideoChoices => ({
  prompt,
  duration: defaultDuration,
  aspectRatio: defaultAspectRatio,
  hasSound: false,
});

/** White space between two words counts as one character, however long it is. */
export const isPromptLongEnough = (prompt: string): boolean =>
  prompt.trim().replace(/\s+/g, " ").length >= MIN_PROMPT_LENGTH;

export const costOf = (
  { creditCostWithAudio, creditCostWithoutAudio }: VideoConsent,
  { duration, hasSound }: VideoChoices,
): number => (hasSound ? creditCostWithAudio : creditCostWithoutAudio) * duration;

/** "1:05"; a second that has begun counts as a whole one. */
export const formatTimeLeft = (milliseconds: number): string => formatSeconds(Math.ceil(milliseconds / 1000));

const TICK_MS = 1000;

/** The milliseconds until the deadline, updated every second while `isCounting`. */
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
