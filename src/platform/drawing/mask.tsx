/*
 * Shows the children through a mask, a gradient of black whose alpha decides how much of them is
 * seen. The stops are split into two parallel lists, colours and locations, which must keep the
 * same length and order.
 */
import MaskedView from "@react-native-masked-view/masked-view";
import { LinearGradient } from "expo-linear-gradient";
import type { ReactNode } from "react";
import { StyleSheet, type StyleProp, type ViewStyle } from "react-native";

/**
 * An `offset` of 0 is the start and 1 the end; an `opacity` of 0 hides the children and 1 shows
 * them fully.
 */
export type MaskStop = { offset: number; opacity: number };
export type GradientMaskProps = {
  direction: "vertical" | "horizontal";
  /** From the top or the left; at least two. */
  stops: readonly MaskStop[];
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
};

/** Fades its children with a gradient of opacities. */
export function GradientMask({ direction, stops, style, children }: GradientMaskProps) {
  // The first two are taken out by name so that the types see at least two colours. Opacities 0,
  // 1, 1 give `first` 0, `second` 1 and `rest` [1].
  const [first = 1, second = 1, ...rest] = stops.map((stop) => stop.opacity);
  const [from = 0, to = 1, ...others] = stops.map((stop) => stop.offset);
  const black = (opacity: number) => `rgba(0, 0, 0, ${opacity})`;
  return (
    <MaskedView
      style={style}
      maskElement={
        <LinearGradient
          style={StyleSheet.absoluteFill}
          colors={[black(first), black(second), ...rest.map(black)]}
          locations={[from, to, ...others]}
          start={{ x: 0, y: 0 }}
          end={direction === "vertical" ? { x: 0, y: 1 } : { x: 1, y: 0 }}
        />
      }
    >
      {children}
    </MaskedView>
  );
}
