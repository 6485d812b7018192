import { useEffect, useEffectEvent } from "react";

/** Escape, in a browser. An open dialog takes it for itself. */
export function useBackPress(isListening: boolean, onBack: () => void): void {
  const goBack = useEffectEvent(onBack);
  useEffect(() => {
    if (!isListening) return;
    const listen = ({ key }: KeyboardEvent) => {
      if (key === "Escape" && !document.querySelector("dialog[open]")) goBack();
    };
    // On its way down: a text field keeps its keys from rising.
    window.addEventListener("keydown", listen, true);
    return () => window.removeEventListener("keydown", listen, true);
  }, [isListening]);
}
