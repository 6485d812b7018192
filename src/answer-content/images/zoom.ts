import type { Size } from "./image-rows";

export const MAX_SCALE = 5;
const MIN_SCALE = 0.8;
export const DOUBLE_TAP_SCALE = 2.5;

export const DISMISS_DISTANCE = 120;
export const DISMISS_VELOCITY = 900;
const DISMISS_SPAN = 400;

export type Place = { x: number; y: number };

/** The size of a whole picture of this aspect, width by height, in the window. */
export function fitSize(aspect: number, window: Size): Size {
  const width = Math.min(window.width, window.height * aspect);
  return { width, height: width / aspect };
}

const within = (value: number, limit: number): number => {
  "worklet";
  return Math.min(limit, Math.max(-limit, value));
};

/** Leaves no gap at an edge of the window that the picture reaches, and centres it between the others. */
export function clampPlace({ x, y }: Place, scale: number, fit: Size, window: Size): Place {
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

/** Where the picture goes for the tapped point to stay under the finger. */
export function doubleTapPlace(tapped: Place, fit: Size, window: Size): Place {
  "worklet";
  const place = {
    x: (window.width / 2 - tapped.x) * (DOUBLE_TAP_SCALE - 1),
    y: (window.height / 2 - tapped.y) * (DOUBLE_TAP_SCALE - 1),
  };
  return clampPlace(place, DOUBLE_TAP_SCALE, fit, window);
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
