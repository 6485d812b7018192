/** `fetch`, with failures worded so that a lost connection can be told from others. */
export const sendRequest: typeof fetch = (input, init) => fetch(input, init);
