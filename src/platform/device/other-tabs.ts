/** On a phone nobody else writes into the app's storage. */
export const onStorageChangedElsewhere = (_listener: () => void): void => {};
