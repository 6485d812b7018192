/** A phone finds its way back by itself. */
export function useFocusReturn(): void {}
