import type * as device from "./clear-traces";

/** A page can't clear the browser's cache. */
export const clearTraces: typeof device.clearTraces = () => {};
