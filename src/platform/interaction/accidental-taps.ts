import { useEffect, useLayoutEffect, useState, type RefObject } from "react";
import type { View } from "react-native";

/** What phones' views and browsers' elements have in common. */
type Target = { readonly isConnected: boolean; contains: (other: never) => boolean };
type Tap = { target: Target; x: number; y: number; time: number };

/** A tap so soon after something appeared was meant for what was there before. */
const REACTION_MS = 350;
/** The second tap of a double tap comes within this time and distance of the first. */
const DOUBLE_TAP_MS = 450;
const DOUBLE_TAP_DISTANCE = 40;

const isDoubleTap = (tap: Tap, first: Tap) =>
  tap.time - first.time < DOUBLE_TAP_MS && Math.hypot(tap.x - first.x, tap.y - first.y) < DOUBLE_TAP_DISTANCE;

/**
 * Finds taps that hit something other than the user aimed at: something that has just appeared under the finger, or
 * what the first tap of a double tap has uncovered.
 */
export function createTapFilter() {
  let changes: { area?: Target; time: number }[] = [];
  let last: Tap | undefined;
  return {
    /** Something else is shown from now on, in this area or on the whole screen. */
    contentChanged(time: number, area?: Target) {
      changes = [...changes.filter((change) => time - change.time < REACTION_MS), { area, time }];
    },
    /** For how long the second tap of a double tap may still come. */
    doubleTapTimeLeft: (time: number) => (last ? last.time + DOUBLE_TAP_MS - time : 0),
    lastTap: () => last,
    isIntended(tap: Tap): boolean {
      const isTargetNew = changes.some(
        ({ area, time }) => tap.time - time < REACTION_MS && (!area || area.contains(tap.target as never)),
      );
      const wasFirstTargetRemoved = last !== undefined && !last.target.isConnected && isDoubleTap(tap, last);
      if (isTargetNew || wasFirstTargetRemoved) return false;
      last = tap;
      return true;
    },
  };
}

const filter = createTapFilter();

/** `time` is on the clock of `performance.now()`. */
export const isTapIntended = (target: unknown, x: number, y: number, time: number): boolean =>
  filter.isIntended({ target: target as Target, x, y, time });

let lastOpened: { address: string; tap?: Tap; time: number } = { address: "", time: -Infinity };

/** For links, whose page a double tap would open twice, one above the other. */
export function isOpenedTwice(address: string): boolean {
  const opened = { address, tap: filter.lastTap(), time: performance.now() };
  // The taps' own times count, because a busy device opens the first page late. Keys and gestures have none.
  const isNewTap = opened.tap !== lastOpened.tap;
  const gap = isNewTap ? opened.tap!.time - (lastOpened.tap?.time ?? -Infinity) : opened.time - lastOpened.time;
  const isAgain = address === lastOpened.address && gap < DOUBLE_TAP_MS;
  if (!isAgain) lastOpened = opened;
  return isAgain;
}

/** For the system's dialogs, whose taps can't be filtered: opens them when no second tap can follow any more. */
export function afterDoubleTap(show: () => void): void {
  const wait = filter.doubleTapTimeLeft(performance.now());
  if (wait > 0) setTimeout(show, wait);
  else show();
}

/**
 * Ignores taps for a moment after a view has appeared, and whenever `state` changes: the user hasn't seen yet what a
 * tap there does now. Without an `area` this holds for the whole screen.
 */
export function useIgnoreEarlyTaps(state?: unknown, area?: RefObject<View | null>): void {
  useLayoutEffect(() => filter.contentChanged(performance.now(), area?.current ?? undefined), [state, area]);
}

/** For views with a gesture detector, whose taps can't be filtered: false for a moment after the view has appeared. */
export function useAcceptsTaps(): boolean {
  const [acceptsTaps, setAcceptsTaps] = useState(false);
  useEffect(() => {
    const timer = setTimeout(setAcceptsTaps, REACTION_MS, true);
    return () => clearTimeout(timer);
  }, []);
  return acceptsTaps;
}
