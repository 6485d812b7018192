/** Call it when a drag begins: its end is no click. On a phone it never is. */
export function ignoreNextClick(): void {}
