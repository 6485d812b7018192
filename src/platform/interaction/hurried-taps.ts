import { useEffect, useLayoutEffect, useState, type RefObject } from "react";
import type { View } from "react-native";

/** As much of a view as counts here; phones and browsers both know it. */
type Spot = { readonly isConnected: boolean; contains: (other: never) => boolean };
type Tap = { target: Spot; x: number; y: number; time: number };

/** For so long what has just appeared takes no tap: nobody has seen it yet. */
const SETTLE_MS = 350;
/** A hurried finger's second tap begins so soon after the first, and so near to it. */
const SECOND_TAP_MS = 450;
const SECOND_TAP_REACH = 40;

const isSecondTap = (tap: Tap, first: Tap) =>
  tap.time - first.time < SECOND_TAP_MS && Math.hypot(tap.x - first.x, tap.y - first.y) < SECOND_TAP_REACH;

/** Tells the taps that were meant for what lay there a moment ago from those that are meant for what they meet. */
export function createTapJudge() {
  let changes: { place?: Spot; time: number }[] = [];
  let last: Tap | undefined;
  return {
    /** Something else lies there from now on: in the place, or on the whole screen. */
    change(time: number, place?: Spot) {
      changes = [...changes.filter((change) => time - change.time < SETTLE_MS), { place, time }];
    },
    /** For how long a second tap may still come. */
    remaining: (time: number) => (last ? last.time + SECOND_TAP_MS - time : 0),
    isMeant(tap: Tap): boolean {
      const isNew = changes.some(
        ({ place, time }) => tap.time - time < SETTLE_MS && (!place || place.contains(tap.target as never)),
      );
      const isForWhatIsGone = last !== undefined && !last.target.isConnected && isSecondTap(tap, last);
      if (isNew || isForWhatIsGone) return false;
      last = tap;
      return true;
    },
  };
}

const judge = createTapJudge();

/** `time` counts as `performance.now()` does. */
export const isTapMeant = (target: unknown, x: number, y: number, time: number): boolean =>
  judge.isMeant({ target: target as Spot, x, y, time });

let lastOpened = { address: "", time: -Infinity };

/** For links: a second tap must not open the same page once more, above the first. */
export function isOpenedAgain(address: string, time = performance.now()): boolean {
  const isAgain = address === lastOpened.address && time - lastOpened.time < SECOND_TAP_MS;
  if (!isAgain) lastOpened = { address, time };
  return isAgain;
}

/** For the system's own dialogs, whose taps nobody can keep: they wait until no second tap can come. */
export function afterSecondTap(show: () => void): void {
  const wait = judge.remaining(performance.now());
  if (wait > 0) setTimeout(show, wait);
  else show();
}

/**
 * For what appears over the screen, and for a place that changes its meaning under the finger: neither takes a tap until
 * it could be seen. `meaning` tells one state from the next.
 */
export function useSettling(meaning?: unknown, place?: RefObject<View | null>): void {
  useLayoutEffect(() => judge.change(performance.now(), place?.current ?? undefined), [meaning, place]);
}

/** For gestures that know taps of their own, which nobody can keep from them: whether they may begin to listen. */
export function useHasSettled(): boolean {
  const [hasSettled, setSettled] = useState(false);
  useEffect(() => {
    const timer = setTimeout(setSettled, SETTLE_MS, true);
    return () => clearTimeout(timer);
  }, []);
  return hasSettled;
}
