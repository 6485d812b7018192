/** A browser measures its texts again. */
export function restartOnNewDensity(): void {}
