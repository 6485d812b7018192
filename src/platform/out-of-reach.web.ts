import { useEffect, useLayoutEffect, useRef } from "react";
import type { ViewProps } from "react-native";

/** The focus comes back with the view, unless something else has taken it. */
export function useOutOfReach(isOut: boolean): ViewProps {
  const focused = useRef<Element>(null);
  useLayoutEffect(() => {
    if (isOut) focused.current = document.activeElement;
  }, [isOut]);
  useEffect(() => {
    const isFree = document.activeElement?.matches("body, [inert] *") ?? true;
    if (!isOut && isFree && focused.current instanceof HTMLElement) focused.current.focus({ preventScroll: true });
  }, [isOut]);
  return { inert: isOut, "aria-hidden": isOut } as ViewProps;
}
