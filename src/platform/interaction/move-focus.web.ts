import type * as device from "./move-focus";

/** A reader follows the keyboard here. */
export const moveFocus: typeof device.moveFocus = (view) =>
  (view as unknown as HTMLElement | null)?.focus({ preventScroll: true });
