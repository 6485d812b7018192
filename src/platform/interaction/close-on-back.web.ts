import { useEffect, useEffectEvent } from "react";

const isSameEntry = (state: unknown) => JSON.stringify(state) === JSON.stringify(history.state);

/** For a layer that fills the window: while it is open, the browser's Back closes it instead of leaving the page. */
export function useCloseOnBack(onClose: () => void): void {
  const close = useEffectEvent(onClose);
  useEffect(() => {
    // The same state as before, so that the router sees no navigation.
    const { state } = history;
    history.pushState(state, "");
    let wasBackPressed = false;
    const onPopState = () => {
      wasBackPressed = true;
      close();
    };
    window.addEventListener("popstate", onPopState, { once: true });
    return () => {
      window.removeEventListener("popstate", onPopState);
      if (!wasBackPressed && isSameEntry(state)) history.back();
    };
  }, []);
}
