import { View } from "react-native";

/** A thin line along the edge of a picture, so that a white one can be told from a white page. */
export const PictureEdge = ({ radius }: { radius: number }) => (
  <View
    className="absolute inset-0 border border-foreground/10"
    style={{ borderRadius: radius }}
    pointerEvents="none"
  />
);
