import { View } from "react-native";

/** A fine line within the edge of a picture: one as light as the page would dissolve into it. */
export const PictureEdge = ({ radius }: { radius: number }) => (
  <View
    className="absolute inset-0 border border-foreground/10"
    style={{ borderRadius: radius }}
    pointerEvents="none"
  />
);
