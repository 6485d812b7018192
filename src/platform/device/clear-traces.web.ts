import type * as device from "./clear-traces";

/** What a browser keeps is the browser's own to clear. */
export const clearTraces: typeof device.clearTraces = () => {};
