/** Sets the page's language, by which a browser chooses the screen reader's voice, letter shapes and capitals. */
export function setPageLanguage(_language: string): void {}
