import type * as device from "./send-request";

/** Each browser has its own message for a lost connection, such as "Failed to fetch". */
export const sendRequest: typeof device.sendRequest = async (input, init) => {
  try {
    return await fetch(input, init);
  } catch (failure) {
    const signal = init?.signal ?? (input instanceof Request ? input.signal : undefined);
    if (signal?.aborted) throw failure;
    throw new Error("Network request failed", { cause: failure });
  }
};
