import type { Size } from "./image-rows";

export const MAX_SCALE = 5;
const MIN_SCALE = 0.8;
export const DOUBLE_TAP_SCALE = 2.5;

export const DISMISS_DISTANCE = 120;
export const DISMISS_VELOCITY = 900;
const DISMISS_SPAN = 400;

export type Offset = { x: number; y: number };

/** The size of a whole picture of this aspect, width by height, in the window. */
export function fitSize(aspect: number, window: Size): Size {
  const width = Math.min(window.width, window.height * aspect);
  return { width, height: width / aspect };
}

const within = (value: number, limit: number): number => {
  "worklet";
  return Math.min(limit, Math.max(-limit, value));
};

/** Keeps a picture that is larger than the window over its edges, and centres one that is smaller. */
export function clampOffset({ x, y }: Offset, scale: number, fit: Size, window: Size): Offset {
  "worklet";
  return {
    x: within(x, Math.max(0, (fit.width * scale - window.width) / 2)),
    y: within(y, Math.max(0, (fit.height * scale - window.height) / 2)),
  };
}

export function pinchedScale(scaleBefore: number, pinch: number): number {
  "worklet";
  return Math.min(MAX_SCALE, Math.max(MIN_SCALE, scaleBefore * pinch));
}

/** The offset at which the tapped point stays under the finger. */
export function doubleTapOffset(tapped: Offset, fit: Size, window: Size): Offset {
  "worklet";
  const offset = {
    x: (window.width / 2 - tapped.x) * (DOUBLE_TAP_SCALE - 1),
    y: (window.height / 2 - tapped.y) * (DOUBLE_TAP_SCALE - 1),
  };
  return clampOffset(offset, DOUBLE_TAP_SCALE, fit, window);
}

/** How far a drag has come towards closing the viewer, 0 to 1. */
export function dismissProgress(distance: number): number {
  "worklet";
  return Math.min(1, Math.abs(distance) / DISMISS_SPAN);
}

export function isDismissed(distance: number, velocity: number): boolean {
  "worklet";
  return Math.abs(distance) > DISMISS_DISTANCE || Math.abs(velocity) > DISMISS_VELOCITY;
}
