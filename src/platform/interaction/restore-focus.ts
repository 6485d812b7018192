/** Android restores the focus by itself. */
export function useRestoreFocus(): void {}
