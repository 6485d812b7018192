/** Call it when a drag begins, so that its end doesn't count as a click. Only browsers make one of it. */
export function ignoreNextClick(): void {}
