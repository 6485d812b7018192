import { useEffect, useState, type RefObject } from "react";
import { useWindowDimensions, type View } from "react-native";

/** The header covers this much of the conversation at its top, and the composer at its bottom. */
const COVERED_HEIGHT = 64;
const POLL_MS = 400;

/** How much of a view's height can be seen in the conversation, from 0 to 1. */
export function visibleShare(top: number, height: number, windowHeight: number): number {
  const visible = Math.min(top + height, windowHeight - COVERED_HEIGHT) - Math.max(top, COVERED_HEIGHT);
  return height > 0 ? Math.max(0, visible / height) : 0;
}

/**
 * Measures a view's place in the window at intervals, and returns what `classify` makes of it. Whether the list shows
 * the row around the view isn't enough: a row can be longer than the screen.
 */
export function useScreenPlace<Place>(
  view: RefObject<View | null>,
  classify: (top: number, height: number, windowHeight: number) => Place,
): Place | undefined {
  const windowHeight = useWindowDimensions().height;
  const [place, setPlace] = useState<Place>();
  useEffect(() => {
    const measure = () =>
      view.current?.measureInWindow((_x, top, _width, height) => setPlace(() => classify(top, height, windowHeight)));
    measure();
    const timer = setInterval(measure, POLL_MS);
    return () => clearInterval(timer);
  }, [view, classify, windowHeight]);
  return place;
}
