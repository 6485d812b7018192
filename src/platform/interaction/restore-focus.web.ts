import { useEffect } from "react";

const MAX_REMEMBERED = 30;
/** How long a closing dialog may keep the page beneath it inert. */
const MAX_WAIT_MS = 600;
const RETRY_MS = 50;
/** Without text fields: focusing one would open the keyboard. */
const PRESSABLE = "button, a, div[tabindex='0']";

/** An element with its ancestors, which it no longer has once it is removed from the page. */
type Path = [element: Element, ...ancestors: Element[]];

function pathOf(element: Element): Path {
  const path: Path = [element];
  for (let ancestor = element.parentElement; ancestor; ancestor = ancestor.parentElement) path.push(ancestor);
  return path;
}

const isFocusable = (element: Element): element is HTMLElement =>
  element instanceof HTMLElement &&
  element.isConnected &&
  !element.matches(":disabled, [inert], [inert] *") &&
  element.checkVisibility();

/** A pressable element close to one that was removed. */
function findNeighbour([, ...ancestors]: Path): Element | undefined {
  for (const element of ancestors.filter(isFocusable)) {
    const neighbour = [...element.querySelectorAll(PRESSABLE)].find(isFocusable);
    if (neighbour) return neighbour;
  }
  return undefined;
}

/**
 * When the focused element disappears or is disabled, as in a closed menu or a deleted row, focuses the element that
 * was used before it. A browser alone would drop the focus, and the Tab key would start at the top of the page.
 */
export function useRestoreFocus(): void {
  useEffect(() => {
    /** The elements that were pressed or typed in, the latest at the end; not those that Tab only moved through. */
    let used: Path[] = [];
    let timer: ReturnType<typeof setTimeout>;

    function restore(deadline: number) {
      if (document.activeElement !== document.body) return;
      const isLate = performance.now() > deadline;
      const last = used.at(-1);
      const [element] = used.findLast(([element]) => isFocusable(element)) ?? [];
      const target = element ?? (isLate && last && findNeighbour(last));
      if (target) (target as HTMLElement).focus({ preventScroll: true });
      else if (!isLate) timer = setTimeout(restore, RETRY_MS, deadline);
    }
    function remember(event: Event) {
      const focused = document.activeElement;
      if (!focused || focused === document.body || (event instanceof KeyboardEvent && event.key === "Tab")) return;
      used = [...used.filter(([element]) => element !== focused), pathOf(focused)].slice(-MAX_REMEMBERED);
    }
    function onFocusOut({ target, relatedTarget }: FocusEvent) {
      if (relatedTarget) return;
      clearTimeout(timer);
      // The event comes before the element is removed. An element that stays was left on purpose, by a click elsewhere.
      timer = setTimeout(() => !isFocusable(target as Element) && restore(performance.now() + MAX_WAIT_MS));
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
