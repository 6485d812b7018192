/*
 * Offers the phone's names with ARIA attributes and roles as their values.
 */
import type * as device from "./accessibility-props";

export const IMAGE_BUTTON = { role: "button" } as const;

/** The role "progressbar" would need a label. */
export const BUSY_INDICATOR = { "aria-busy": true } as const;

/** In a browser a button can't be "selected". */
export const selectedState = (isCurrent: boolean) => ({ "aria-current": isCurrent || undefined });

/**
 * Without an error, or with an empty one, neither attribute is set. With one, an element with the
 * id `textId` must be on the page for the reference to work.
 */
export const fieldError: typeof device.fieldError = (error, textId) =>
  error ? { "aria-invalid": true, "aria-describedby": textId } : {};

export const TABLE_ROLES: typeof device.TABLE_ROLES = {
  table: { role: "table" },
  row: { role: "row" },
  columnheader: { role: "columnheader" },
  cell: { role: "cell" },
};

export function labelSheet(view: object | null, name: string): void {
  const sheet = view instanceof Element ? view.closest("[role=dialog]") : null;
  // This has to go, because `aria-labelledby` takes precedence over `aria-label`.
  sheet?.removeAttribute("aria-labelledby");
  sheet?.setAttribute("aria-label", name);
}
