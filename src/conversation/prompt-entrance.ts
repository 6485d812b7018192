import { cubicBezier, type CSSAnimationProperties } from "react-native-reanimated";

const RECENT_MS = 1500;

/** Only a prompt that was just sent enters with a motion; those of a reopened chat simply stand there. */
export const isRecent = (timestamp: number, now = Date.now()): boolean => now - timestamp < RECENT_MS;

/** The first prompt of a chat rises into the empty screen. */
export const FIRST_PROMPT_ENTRANCE = {
  animationName: {
    "0%": {
      opacity: 0,
      transform: [{ translateY: 26 }, { scale: 0.94 }],
      animationTimingFunction: cubicBezier(0.16, 1, 0.3, 1),
    },
    "62%": { opacity: 1, transform: [{ translateY: -3 }, { scale: 1.012 }], animationTimingFunction: "ease-out" },
    "100%": { opacity: 1, transform: [{ translateY: 0 }, { scale: 1 }] },
  },
  animationDuration: 560,
  animationDelay: 110,
  animationFillMode: "backwards",
} satisfies CSSAnimationProperties;

export const PROMPT_ENTRANCE = {
  animationName: {
    from: { opacity: 0, transform: [{ translateY: 22 }, { scale: 1.02 }] },
    to: { opacity: 1, transform: [{ translateY: 0 }, { scale: 1 }] },
  },
  animationDuration: 260,
  animationTimingFunction: cubicBezier(0.23, 1, 0.32, 1),
  animationFillMode: "backwards",
} satisfies CSSAnimationProperties;
