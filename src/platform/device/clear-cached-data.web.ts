import type * as device from "./clear-cached-data";

/** A page can't clear the browser's cache. */
export const clearCachedData: typeof device.clearCachedData = () => {};
