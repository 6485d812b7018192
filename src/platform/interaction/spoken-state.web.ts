/*
 * Puts the spoken states into ARIA attributes, which a browser passes on to screen readers.
 */
import type * as device from "./spoken-state";

export const IMAGE_BUTTON = { role: "button" } as const;

/** A progress bar would need a name. */
export const BUSY_SIGN = { "aria-busy": true } as const;

/** A button has no selected state here. */
export const currentState = (isCurrent: boolean) => ({ "aria-current": isCurrent || undefined });

/**
 * `textId` has to be the id of the element that shows the error. Without an error, neither
 * attribute is set.
 */
export const fieldError: typeof device.fieldError = (error, textId) =>
  error ? { "aria-invalid": true, "aria-describedby": textId } : {};

export const TABLE_ROLES: typeof device.TABLE_ROLES = {
  table: { role: "table" },
  row: { role: "row" },
  columnheader: { role: "columnheader" },
  cell: { role: "cell" },
};

export function nameSheet(view: object | null, name: string): void {
  const sheet = view instanceof Element ? view.closest("[role=dialog]") : null;
  // `aria-labelledby` takes precedence over `aria-label`, so the new name would go unheard if it
  // stayed.
  sheet?.removeAttribute("aria-labelledby");
  sheet?.setAttribute("aria-label", name);
}
