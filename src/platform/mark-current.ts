/** Tells a screen reader that, of several, this one is on screen now. */
export const markCurrent = { accessibilityState: { selected: true } } as const;
