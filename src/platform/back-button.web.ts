/** A browser's own back button leaves the page; Escape is what closes things there. */
export function onBackButton(goBack: () => void): () => void {
  const press = (event: KeyboardEvent) => {
    if (event.key === "Escape") goBack();
  };
  document.addEventListener("keydown", press);
  return () => document.removeEventListener("keydown", press);
}
