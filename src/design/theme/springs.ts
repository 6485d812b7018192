/** Settles in `duration` ms, or moves as a damped mass. */
export type SpringPreset =
  | { duration: number; dampingRatio?: number }
  | { damping: number; mass: number; stiffness: number; overshootClamping?: boolean };

/** One preset for each kind of motion. */
export const SPRING = {
  panel: { duration: 400, dampingRatio: 0.85 },
  panelOut: { duration: 250, dampingRatio: 1 },
  attach: { duration: 400 },
  strip: { duration: 400 },
  badge: { duration: 400 },
  pill: { duration: 400 },
  press: { duration: 420, dampingRatio: 1 },
  bloomIn: { damping: 7, mass: 0.55, stiffness: 210 },
  bloomOut: { damping: 14, mass: 0.8, stiffness: 120 },
  drawer: { stiffness: 1000, damping: 115, mass: 3, overshootClamping: true },
  mascot: { duration: 600, dampingRatio: 0.55 },
} as const satisfies Record<string, SpringPreset>;
