/** Phones press every control by the space bar themselves. */
export function useSpaceKey(): void {}
