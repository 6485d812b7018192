import { useEffect } from "react";

const MOST_PLACES = 30;
/** So long it may take until what was covered can be reached again. */
const PATIENCE_MS = 600;
const PAUSE_MS = 50;
/** Not a text field: it would call up the keyboard. */
const PRESSABLE = "button, a, div[tabindex='0']";

/** An element and all that it stands in. */
type Place = [element: Element, ...around: Element[]];

function placeOf(element: Element): Place {
  const place: Place = [element];
  for (let around = element.parentElement; around; around = around.parentElement) place.push(around);
  return place;
}

const isReachable = (element: Element): element is HTMLElement =>
  element instanceof HTMLElement &&
  element.isConnected &&
  !element.matches(":disabled, [inert], [inert] *") &&
  element.checkVisibility();

/** What can be pressed nearest to a place that has gone. */
function findNeighbour([, ...around]: Place): Element | undefined {
  for (const element of around.filter(isReachable)) {
    const neighbour = [...element.querySelectorAll(PRESSABLE)].find(isReachable);
    if (neighbour) return neighbour;
  }
  return undefined;
}

/**
 * When what has the focus goes away or can't be used any more, such as a sheet, a menu or a deleted row, the focus goes
 * back to where it came from. A browser alone would drop it, and the keyboard would begin at the top of the page.
 */
export function useFocusReturn(): void {
  useEffect(() => {
    /** Where something was pressed or typed, the latest at the end. What the focus only passed is no place to return to. */
    let places: Place[] = [];
    let timer: ReturnType<typeof setTimeout>;

    function goBack(end: number) {
      if (document.activeElement !== document.body) return;
      const isLate = performance.now() > end;
      const last = places.at(-1);
      const [element] = places.findLast(([element]) => isReachable(element)) ?? [];
      const target = element ?? (isLate && last && findNeighbour(last));
      if (target) (target as HTMLElement).focus({ preventScroll: true });
      else if (!isLate) timer = setTimeout(goBack, PAUSE_MS, end);
    }
    function remember(event: Event) {
      const focused = document.activeElement;
      if (!focused || focused === document.body || (event instanceof KeyboardEvent && event.key === "Tab")) return;
      places = [...places.filter(([element]) => element !== focused), placeOf(focused)].slice(-MOST_PLACES);
    }
    function leave({ target, relatedTarget }: FocusEvent) {
      if (relatedTarget) return;
      clearTimeout(timer);
      // A view that is being taken away is still there. One that stays was left on purpose.
      timer = setTimeout(() => !isReachable(target as Element) && goBack(performance.now() + PATIENCE_MS));
    }
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    document.addEventListener("keydown", remember, options);
    document.addEventListener("click", remember, options);
    document.addEventListener("focusout", leave, options);
    return () => {
      clearTimeout(timer);
      listening.abort();
    };
  }, []);
}
