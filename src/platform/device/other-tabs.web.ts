import type * as device from "./other-tabs";

/**
 * Calls the listener when another tab may have changed the storage. A suspended tab gets no "storage" events, so also
 * when this one becomes active again.
 */
export const onStorageChangedElsewhere: typeof device.onStorageChangedElsewhere = (listener) => {
  for (const event of ["storage", "focus", "pageshow"]) globalThis.addEventListener?.(event, listener);
};

export const restartTab: typeof device.restartTab = () => location.reload();
