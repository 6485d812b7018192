/** Of the camera and of photos, which are dark in both schemes. */
export const COLORS = {
  background: "#000000",
  placeholder: "#777777",
  text: "#FFFFFF",
  accentGlass: "#056DE7",
  photoFill: "#141414",
} as const;
