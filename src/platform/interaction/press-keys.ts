/** Phones press every control by the keys of a keyboard themselves. */
export function usePressKeys(): void {}
