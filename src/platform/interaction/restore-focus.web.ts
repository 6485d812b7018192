import { useEffect } from "react";

const MAX_REMEMBERED = 30;
/** How long a closing dialog may keep the page beneath it inert. */
const MAX_WAIT_MS = 600;
const RETRY_MS = 50;
/** Shift alone is pressed before Tab, to go back. */
const TAB_KEYS = ["Tab", "Shift"];
/** Without text fields: focusing one would open the keyboard. */
const PRESSABLE = "button, a, div[tabindex='0']";

/** An element, with what can't be read from it any more once it is removed. */
type Place = { element: HTMLElement; ancestors: HTMLElement[]; area: DOMRect };

function placeOf(element: HTMLElement): Place {
  const ancestors: HTMLElement[] = [];
  for (let ancestor = element.parentElement; ancestor; ancestor = ancestor.parentElement) ancestors.push(ancestor);
  return { element, ancestors, area: element.getBoundingClientRect() };
}

/** How far two areas are apart; 0 if they touch or overlap. */
const distanceBetween = (one: DOMRect, other: DOMRect): number =>
  Math.hypot(
    Math.max(0, one.left - other.right, other.left - one.right),
    Math.max(0, one.top - other.bottom, other.top - one.bottom),
  );

/** An open dialog makes all elements outside it inert. */
const isInOpenDialog = (element: Element): boolean =>
  [...document.querySelectorAll("dialog[open]")].at(-1)?.contains(element) ?? true;

const isFocusable = (element: Element): boolean =>
  element.isConnected &&
  !element.matches(":disabled, [inert], [inert] *") &&
  element.checkVisibility() &&
  isInOpenDialog(element);

/** The pressable elements that are the nearest on the page, in its order. */
function findNeighbours({ ancestors }: Place): HTMLElement[] {
  for (const ancestor of ancestors.filter(isFocusable)) {
    const neighbours = [...ancestor.querySelectorAll<HTMLElement>(PRESSABLE)].filter(isFocusable);
    if (neighbours.length > 0) return neighbours;
  }
  return [];
}

/** The pressable element that has taken the place of a removed one, or if `isLate`, another one near it. */
function findSubstitute(lost: Place, isLate: boolean): HTMLElement | undefined {
  const neighbours = findNeighbours(lost);
  // Another screen covers it, whose first element is as good as any.
  if (lost.element.isConnected) return isLate ? neighbours[0] : undefined;
  const distances = neighbours.map((element) => distanceBetween(element.getBoundingClientRect(), lost.area));
  const shortest = Math.min(...distances);
  return isLate || shortest === 0 ? neighbours[distances.indexOf(shortest)] : undefined;
}

/**
 * When the focused element disappears or is disabled, as in a closed menu or a deleted row, focuses the element that
 * was used before it. A browser alone would drop the focus, and the Tab key would start at the top of the page.
 */
export function useRestoreFocus(): void {
  useEffect(() => {
    /** The elements that were pressed or typed in, the latest at the end; not those that Tab only moved through. */
    let used: Place[] = [];
    let timer: ReturnType<typeof setTimeout>;

    function restore(lost: Place, deadline: number) {
      if (document.activeElement !== document.body) return;
      const isLate = performance.now() > deadline;
      const target = used.findLast(({ element }) => isFocusable(element))?.element ?? findSubstitute(lost, isLate);
      if (target) target.focus({ preventScroll: true });
      else if (!isLate) timer = setTimeout(restore, RETRY_MS, lost, deadline);
    }
    function remember(event: Event) {
      const focused = document.activeElement;
      if (!(focused instanceof HTMLElement) || focused === document.body) return;
      if (event instanceof KeyboardEvent && TAB_KEYS.includes(event.key)) return;
      used = [...used.filter(({ element }) => element !== focused), placeOf(focused)].slice(-MAX_REMEMBERED);
    }
    function onFocusOut({ target, relatedTarget }: FocusEvent) {
      if (relatedTarget || !(target instanceof HTMLElement)) return;
      clearTimeout(timer);
      // While it is removed, its neighbours may have moved it already.
      const lost = used.find(({ element }) => element === target) ?? placeOf(target);
      // The event comes before the element is removed. An element that stays was left on purpose, by a click elsewhere.
      timer = setTimeout(() => !isFocusable(target) && restore(lost, performance.now() + MAX_WAIT_MS));
    }
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    document.addEventListener("keydown", remember, options);
    document.addEventListener("click", remember, options);
    document.addEventListener("focusout", onFocusOut, options);
    return () => {
      clearTimeout(timer);
      listening.abort();
    };
  }, []);
}
