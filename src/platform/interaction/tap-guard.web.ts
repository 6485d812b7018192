import { useEffect } from "react";
import type { ViewProps } from "react-native";

import { isTapIntended } from "./accidental-taps";

const NO_PROPS: ViewProps = {};

/** Uses the event's own time, because a busy page handles it late. */
const isIntended = ({ target, clientX, clientY, timeStamp }: MouseEvent) =>
  isTapIntended(target, clientX, clientY, timeStamp);

/** Listens on the window, because dialogs and sheets lie outside the app's own view. */
export function useTapGuard(): ViewProps {
  useEffect(() => {
    let wasDownIntended = true;
    const onPointerDown = (down: PointerEvent) => {
      wasDownIntended = isIntended(down);
    };
    const onClick = (click: MouseEvent) => {
      // `detail` counts clicks, and is 0 for keys and screen readers. Of a mouse only a double click can be accidental.
      const isMouse = click instanceof PointerEvent && click.pointerType === "mouse";
      if (click.detail < (isMouse ? 2 : 1)) return;
      // Checked again, because something may have appeared between the touch and its end.
      if (wasDownIntended && isIntended(click)) return;
      click.stopPropagation();
      click.preventDefault();
    };
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    window.addEventListener("pointerdown", onPointerDown, options);
    window.addEventListener("click", onClick, options);
    return () => listening.abort();
  }, []);
  return NO_PROPS;
}
