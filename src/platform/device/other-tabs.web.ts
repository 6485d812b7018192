import type * as device from "./other-tabs";

/** Tells what other tabs may have stored, and once more when this tab wakes: asleep it hears nothing. */
export const onStorageChangedElsewhere: typeof device.onStorageChangedElsewhere = (listener) => {
  for (const event of ["storage", "focus", "pageshow"]) globalThis.addEventListener?.(event, listener);
};
