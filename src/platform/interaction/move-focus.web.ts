import type * as device from "./move-focus";

/** In a browser screen readers follow the keyboard's focus. */
export const moveFocus: typeof device.moveFocus = (view) =>
  (view as unknown as HTMLElement | null)?.focus({ preventScroll: true });
