import { useEffect } from "react";
import type { ViewProps } from "react-native";

import { isTapMeant } from "./hurried-taps";

const NOTHING: ViewProps = {};

/** A busy page hears of a tap late, but the event tells when it was. */
const isMeant = ({ target, clientX, clientY, timeStamp }: MouseEvent) =>
  isTapMeant(target, clientX, clientY, timeStamp);

/** On the window, because dialogs and sheets stand beside the app's own view. */
export function useTapGuard(): ViewProps {
  useEffect(() => {
    let wasMeant = true;
    const begin = (touch: PointerEvent) => {
      wasMeant = isMeant(touch);
    };
    const end = (click: MouseEvent) => {
      // Keys and screen readers click without a pointer, which counts as none. A mouse slips only when it clicks twice.
      const isMouse = click instanceof PointerEvent && click.pointerType === "mouse";
      if (click.detail < (isMouse ? 2 : 1)) return;
      // Something may have slipped under the finger since it came down.
      if (wasMeant && isMeant(click)) return;
      click.stopPropagation();
      click.preventDefault();
    };
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    window.addEventListener("pointerdown", begin, options);
    window.addEventListener("click", end, options);
    return () => listening.abort();
  }, []);
  return NOTHING;
}
