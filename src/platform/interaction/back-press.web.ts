import { useEffect, useEffectEvent } from "react";

const listeners: object[] = [];

/** Escape, in a browser: for the latest that listens, as on a phone. An open dialog takes it for itself. */
export function useBackPress(isListening: boolean, onBack: () => void): void {
  const goBack = useEffectEvent(onBack);
  useEffect(() => {
    if (!isListening) return;
    const listen = ({ key }: KeyboardEvent) => {
      if (key === "Escape" && listeners.at(-1) === listen && !document.querySelector("dialog[open]")) goBack();
    };
    listeners.push(listen);
    // On its way down: a text field keeps its keys from rising.
    window.addEventListener("keydown", listen, true);
    return () => {
      listeners.splice(listeners.indexOf(listen), 1);
      window.removeEventListener("keydown", listen, true);
    };
  }, [isListening]);
}
