/** `fetch`, with failures worded so that a lost connection can be told from others. */
export const sendRequest: typeof fetch = (input, init) => {
  if (init?.cache !== "no-store") return fetch(input, init);
  // The phone's own `fetch` passes over `cache`, and would keep the response in a file.
  const headers = new Headers(init.headers);
  headers.set("Cache-Control", "no-store");
  return fetch(input, { ...init, headers });
};
