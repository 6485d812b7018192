import type { LegendListRef } from "@legendapp/list/react-native";

/** While the content changes, an animated scroll may end without resolving its promise: don't wait longer for it. */
const SCROLL_TIMEOUT_MS = 700;
/** The list has arrived when it has been at the offset for this many frames. */
const STABLE_FRAMES = 3;
const MAX_FRAMES = 30;
const MAX_JUMPS = 5;
/** In browsers the list may still shift for this long, because it corrects its offset when rows above have changed. */
const SHIFTING_MS = 350;
/** A greater shift is no correction of the list's: something else has scrolled it, such as a screen reader. */
const MAX_SHIFT = 40;

const nextFrame = () => new Promise<unknown>((resolve) => requestAnimationFrame(resolve));
const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

type List = LegendListRef | null;

export function currentOffset(list: List): number {
  if (!list) return 0;
  const { contentLength, scrollLength, distanceFromEnd } = list.getState();
  // The difference is negative if the content is shorter than the screen.
  return Math.max(0, contentLength - scrollLength - distanceFromEnd);
}

/** The offset of the content's end, without the empty space of height `slack` that follows it. */
export function endOffset(list: List, slack = 0): number {
  if (!list) return 0;
  const { contentLength, scrollLength } = list.getState();
  return Math.max(0, contentLength - scrollLength - slack);
}

/** The offset that shows a row at the top. Of a row higher than `maxHeight` only its end is shown. */
export function rowOffset(list: List, row = 0, maxHeight = Infinity): number {
  if (!list) return 0;
  const { positionAtIndex, sizeAtIndex } = list.getState();
  return (positionAtIndex(row) ?? 0) + Math.max(0, (sizeAtIndex(row) ?? 0) - maxHeight);
}

export type Scroller = {
  scrollTo: (list: List, targetOffset: () => number, isAnimated: boolean) => Promise<void>;
  /** Leaves the list where it is. */
  stop: () => void;
};

/**
 * Scrolls a list to an offset that changes on the way, because rows get their real heights only when they are drawn: so
 * it asks for the offset again until that is stable. Of a long way only the last screen is animated.
 */
export function createScroller(): Scroller {
  let latestScrollId = 0;

  async function scrollTo(list: List, targetOffset: () => number, isAnimated: boolean): Promise<void> {
    if (!list) return;
    const scrollId = ++latestScrollId;
    const isCancelled = () => scrollId !== latestScrollId;
    const distance = () => targetOffset() - currentOffset(list);
    async function jump(offset: number) {
      await Promise.race([list?.scrollToOffset({ offset, animated: false }), nextFrame()]);
      await nextFrame();
    }

    // Wait until the list has laid out what has just changed, and is long enough for the offset.
    for (let frames = 0; frames < 2 || (targetOffset() > endOffset(list) && frames < MAX_FRAMES); frames += 1) {
      await nextFrame();
      if (isCancelled()) return;
    }
    if (isAnimated && Math.abs(distance()) >= 1) {
      const screen = list.getState().scrollLength;
      for (let jumps = 0; Math.abs(distance()) > 1.5 * screen && jumps < MAX_JUMPS; jumps += 1) {
        await jump(targetOffset() - Math.sign(distance()) * screen);
        if (isCancelled()) return;
      }
      await Promise.race([list.scrollToOffset({ offset: targetOffset(), animated: true }), wait(SCROLL_TIMEOUT_MS)]);
    }
    for (
      let stableFrames = 0, frames = 0;
      stableFrames < STABLE_FRAMES && frames < MAX_FRAMES && !isCancelled();
      frames += 1
    ) {
      if (Math.abs(distance()) < 1) {
        stableFrames += 1;
        await nextFrame();
      } else {
        stableFrames = 0;
        await jump(targetOffset());
      }
    }
    // Undo the list's late corrections, unless the offset itself changes.
    const rest = targetOffset();
    const end = performance.now() + SHIFTING_MS;
    while (!isCancelled() && targetOffset() === rest && performance.now() < end) {
      const shift = Math.abs(distance());
      if (shift > MAX_SHIFT) return;
      await (shift < 1 ? nextFrame() : jump(rest));
    }
  }

  return { scrollTo, stop: () => void (latestScrollId += 1) };
}
