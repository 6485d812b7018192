/** A mouse that lets go clicks on what it had pressed, however far it has moved since. */
export function ignoreNextClick(): void {
  const ignored = new AbortController();
  const listening = { capture: true, once: true, signal: ignored.signal };
  window.addEventListener("click", (event) => event.stopPropagation(), listening);
  window.addEventListener("pointerdown", () => ignored.abort(), listening);
}
