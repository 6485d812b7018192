import { useEffect, useEffectEvent } from "react";

const listeners: object[] = [];

/** In a browser it is the Escape key. As on a phone, the latest listener gets it, unless a dialog is open. */
export function useBackPress(isListening: boolean, onBack: () => void): void {
  const goBack = useEffectEvent(onBack);
  useEffect(() => {
    if (!isListening) return;
    const listen = ({ key }: KeyboardEvent) => {
      if (key === "Escape" && listeners.at(-1) === listen && !document.querySelector("dialog[open]")) goBack();
    };
    listeners.push(listen);
    // In the capture phase, because text fields stop the propagation of their keys.
    window.addEventListener("keydown", listen, true);
    return () => {
      listeners.splice(listeners.indexOf(listen), 1);
      window.removeEventListener("keydown", listen, true);
    };
  }, [isListening]);
}
