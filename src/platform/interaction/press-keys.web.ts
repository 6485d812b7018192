import { useEffect } from "react";

/** The controls that React Native's views leave without these keys in a browser. */
const CONTROLS: Record<string, string> = {
  " ": "[role=switch], [role=radio], [role=checkbox], [role=tab]",
  Enter: "[role=link]:not([href])",
};

/** Has the keyboard press every control. */
export function usePressKeys(): void {
  useEffect(() => {
    const press = (event: KeyboardEvent) => {
      const controls = CONTROLS[event.key];
      if (!controls || !(event.target instanceof HTMLElement) || !event.target.matches(controls)) return;
      // The space bar would also scroll.
      event.preventDefault();
      if (!event.repeat) event.target.click();
    };
    // In the capture phase, because pressable views stop the propagation of their keys.
    window.addEventListener("keydown", press, true);
    return () => window.removeEventListener("keydown", press, true);
  }, []);
}
