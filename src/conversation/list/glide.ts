import type { LegendListRef } from "@legendapp/list/react-native";

/** The end of an animated scroll may go unnoticed while the content changes. */
const LONGEST_MS = 700;
/** The list has come to rest when it stood at its place for so many frames. */
const CALM_FRAMES = 3;
const MOST_FRAMES = 30;
const MOST_JUMPS = 5;
/** In a browser, the list may make up once more for rows that have moved, for so long after they did. */
const SLIPPING_MS = 350;
/** Whoever moves the list further, such as a screen reader, means it. */
const LONGEST_SLIP = 40;

const nextFrame = () => new Promise<unknown>((resolve) => requestAnimationFrame(resolve));
const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

type List = LegendListRef | null;

// A place is how far the list has scrolled.

export function currentPlace(list: List): number {
  if (!list) return 0;
  const { contentLength, scrollLength, distanceFromEnd } = list.getState();
  // The end of content that fits on the screen counts as reached, not as behind the reader.
  return Math.max(0, contentLength - scrollLength - distanceFromEnd);
}

/** The end, with some room behind it left out. */
export function endPlace(list: List, slack = 0): number {
  if (!list) return 0;
  const { contentLength, scrollLength } = list.getState();
  return Math.max(0, contentLength - scrollLength - slack);
}

/** Where a row stands at the top, or the end of one that is higher than it may be. */
export function rowPlace(list: List, row = 0, mostHeight = Infinity): number {
  if (!list) return 0;
  const { positionAtIndex, sizeAtIndex } = list.getState();
  return (positionAtIndex(row) ?? 0) + Math.max(0, (sizeAtIndex(row) ?? 0) - mostHeight);
}

export type Glide = {
  to: (list: List, place: () => number, isAnimated: boolean) => Promise<void>;
  /** Leaves the list where it is. */
  stop: () => void;
};

/**
 * Brings a list to a place that moves while rows on the way are measured: goes there, and looks the place up again
 * until it stays. From afar only the last screen is travelled, the rest is skipped.
 */
export function createGlide(): Glide {
  let latest = 0;

  async function to(list: List, place: () => number, isAnimated: boolean): Promise<void> {
    if (!list) return;
    const ticket = ++latest;
    const isOver = () => ticket !== latest;
    const distance = () => place() - currentPlace(list);
    async function jump(offset: number) {
      await Promise.race([list?.scrollToOffset({ offset, animated: false }), nextFrame()]);
      await nextFrame();
    }

    // What has just changed is laid out first, and then the room that it needs.
    for (let frames = 0; frames < 2 || (place() > endPlace(list) && frames < MOST_FRAMES); frames += 1) {
      await nextFrame();
      if (isOver()) return;
    }
    if (isAnimated && Math.abs(distance()) >= 1) {
      const screen = list.getState().scrollLength;
      for (let jumps = 0; Math.abs(distance()) > 1.5 * screen && jumps < MOST_JUMPS; jumps += 1) {
        await jump(place() - Math.sign(distance()) * screen);
        if (isOver()) return;
      }
      await Promise.race([list.scrollToOffset({ offset: place(), animated: true }), wait(LONGEST_MS)]);
    }
    for (let calm = 0, frames = 0; calm < CALM_FRAMES && frames < MOST_FRAMES && !isOver(); frames += 1) {
      if (Math.abs(distance()) < 1) {
        calm += 1;
        await nextFrame();
      } else {
        calm = 0;
        await jump(place());
      }
    }
    // It is put back when it slips. A place that moves on is no longer the one that was asked for.
    const rest = place();
    const end = Date.now() + SLIPPING_MS;
    while (!isOver() && place() === rest && Date.now() < end) {
      const slip = Math.abs(distance());
      if (slip > LONGEST_SLIP) return;
      await (slip < 1 ? nextFrame() : jump(rest));
    }
  }

  return { to, stop: () => void (latest += 1) };
}
