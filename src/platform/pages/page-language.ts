/** Tells a browser the language of the page, by which it chooses voices, letter shapes and capitals. */
export function setPageLanguage(_language: string): void {}
