/** A phone's back button closes a modal layer by itself. */
export function useCloseOnBack(_onClose: () => void): void {}
