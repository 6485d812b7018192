/** On a phone only this app writes to its storage. */
export const onStorageChangedElsewhere = (_listener: () => void): void => {};

export const restartTab = (): void => {};
