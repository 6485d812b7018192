/** Releasing the mouse clicks the element under the pointer if the press began there, however far it moved between. */
export function ignoreNextClick(): void {
  const ignored = new AbortController();
  const listening = { capture: true, once: true, signal: ignored.signal };
  window.addEventListener("click", (event) => event.stopPropagation(), listening);
  window.addEventListener("pointerdown", () => ignored.abort(), listening);
}
