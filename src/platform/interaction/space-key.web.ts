import { useEffect } from "react";

/** Has the space bar press these controls too. By itself `Pressable` knows it only for buttons, and the page scrolls. */
const CONTROLS = "[role=switch], [role=radio], [role=checkbox], [role=tab]";

export function useSpaceKey(): void {
  useEffect(() => {
    const press = (event: KeyboardEvent) => {
      if (event.key !== " " || !(event.target instanceof HTMLElement) || !event.target.matches(CONTROLS)) return;
      event.preventDefault();
      if (!event.repeat) event.target.click();
    };
    window.addEventListener("keydown", press);
    return () => window.removeEventListener("keydown", press);
  }, []);
}
