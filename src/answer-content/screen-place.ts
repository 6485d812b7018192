import { useEffect, useState, type RefObject } from "react";
import { useWindowDimensions, type View } from "react-native";

/** The header and the composer hide so much of the conversation. */
const HIDDEN_AT_ENDS = 64;
const LOOK_AGAIN_MS = 400;

/** How much of a view's height can be seen in the conversation, from 0 to 1. */
export function visibleShare(top: number, height: number, windowHeight: number): number {
  const visible = Math.min(top + height, windowHeight - HIDDEN_AT_ENDS) - Math.max(top, HIDDEN_AT_ENDS);
  return height > 0 ? Math.max(0, visible / height) : 0;
}

/**
 * Judges by where a view stands in the window, again and again. The row around the view tells too little: it may hold
 * much else and be longer than the screen.
 */
export function useScreenPlace<Place>(
  view: RefObject<View | null>,
  judge: (top: number, height: number, windowHeight: number) => Place,
): Place | undefined {
  const windowHeight = useWindowDimensions().height;
  const [place, setPlace] = useState<Place>();
  useEffect(() => {
    const look = () =>
      view.current?.measureInWindow((_x, top, _width, height) => setPlace(() => judge(top, height, windowHeight)));
    look();
    const timer = setInterval(look, LOOK_AGAIN_MS);
    return () => clearInterval(timer);
  }, [view, judge, windowHeight]);
  return place;
}
