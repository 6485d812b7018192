/**
 * ARIA has no role "imagebutton", so a screen reader hears of a plain button.
 */
export const IMAGE_BUTTON = { role: "button" } as const;
