/** `fetch`, whose error message for a lost connection is one that `describeError` recognises. */
export const sendRequest: typeof fetch = (input, init) => {
  if (init?.cache !== "no-store") return fetch(input, init);
  // React Native's `fetch` ignores `cache`, and would store the response in a file.
  const headers = new Headers(init.headers);
  headers.set("Cache-Control", "no-store");
  return fetch(input, { ...init, headers });
};
