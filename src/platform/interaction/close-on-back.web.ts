import { useEffect, useEffectEvent } from "react";

const isSameEntry = (state: unknown) => JSON.stringify(state) === JSON.stringify(history.state);

/** For a layer that fills the window, for as long as it is drawn: the browser's Back closes it and stays on the page. */
export function useCloseOnBack(onClose: () => void): void {
  const close = useEffectEvent(onClose);
  useEffect(() => {
    // With the state of the page beneath, so that the router finds itself where it was.
    const { state } = history;
    history.pushState(state, "");
    let isGone = false;
    const leave = () => {
      isGone = true;
      close();
    };
    window.addEventListener("popstate", leave, { once: true });
    return () => {
      window.removeEventListener("popstate", leave);
      if (!isGone && isSameEntry(state)) history.back();
    };
  }, []);
}
