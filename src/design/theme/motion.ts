import { cubicBezier, Easing } from "react-native-reanimated";

// Springs have a file of their own, so that unit tests can import them without the animation library.
export { SPRING, type SpringPreset } from "./springs";

export const EASE_OUT = Easing.bezier(0.23, 1, 0.32, 1);
export const EASE_OUT_EXPO = Easing.bezier(0.16, 1, 0.3, 1);
export const EASE_OUT_QUAD = Easing.out(Easing.quad);
export const EASE_OUT_CUBIC = Easing.out(Easing.cubic);
export const EASE_IN = Easing.bezier(0.4, 0, 1, 1);
export const EASE_IN_CUBIC = Easing.in(Easing.cubic);
export const EASE_COLLAPSE = Easing.bezier(0.33, 0, 0.2, 1);
export const EASE_IN_OUT = Easing.inOut(Easing.ease);
export const EASE_IN_OUT_CUBIC = Easing.inOut(Easing.cubic);
export const EASE_IN_OUT_SINE = Easing.inOut(Easing.sin);
export const LINEAR = Easing.linear;

/** The same curves for animations that are described as in CSS. */
export const CSS_EASE_OUT = cubicBezier(0.23, 1, 0.32, 1);
export const CSS_EASE_OUT_EXPO = cubicBezier(0.16, 1, 0.3, 1);

/** The curves as plain functions, for animated styles that compute their progress themselves. */
export const EASE_OUT_FN = Easing.bezierFn(0.22, 1, 0.36, 1);
export const EASE_IN_OUT_FN = Easing.bezierFn(0.42, 0, 0.58, 1);

/** Interpolates from a, at 0, to b, at 1. It doesn't clamp, so that a spring's overshoot shows. */
export function mix(progress: number, a: number, b: number): number {
  "worklet";
  return a + (b - a) * progress;
}
