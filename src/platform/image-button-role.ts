/** A picture that can be pressed, for screen readers. */
export const IMAGE_BUTTON = { accessibilityRole: "imagebutton" } as const;
