/** On a phone the modal layer itself handles the back button. */
export function useCloseOnBack(_onClose: () => void): void {}
