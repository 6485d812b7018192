/** A browser measures its texts anew. */
export function restartOnNewDensity(): void {}
