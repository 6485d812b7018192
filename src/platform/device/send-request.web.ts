import type * as device from "./send-request";

/** Every browser words a lost connection its own way, some with "Failed to fetch" alone. */
export const sendRequest: typeof device.sendRequest = async (input, init) => {
  try {
    return await fetch(input, init);
  } catch (failure) {
    const signal = init?.signal ?? (input instanceof Request ? input.signal : undefined);
    if (signal?.aborted) throw failure;
    throw new Error("Network request failed", { cause: failure });
  }
};
