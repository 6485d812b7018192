/** A browser's own back button leaves the page; Escape is what closes things there. */
export function onBackButton(goBack: () => void): () => void {
  const press = (event: KeyboardEvent) => {
    if (event.key === "Escape") goBack();
  };
  // While it comes down: text fields keep their keys from rising.
  const capture = true;
  document.addEventListener("keydown", press, capture);
  return () => document.removeEventListener("keydown", press, capture);
}
