import { deviceStore } from "@/utils/stores";

/** Counts how often magic was switched on. Each time is celebrated with one animation. */
export const useMagicMoment = deviceStore<{ token: number }>()(() => ({ token: 0 }));

export const celebrateMagic = () => useMagicMoment.setState(({ token }) => ({ token: token + 1 }));

let played = 0;

/**
 * Whether the animation for this count still has to play. Returns true only once, so that one of several views plays
 * it.
 */
export function claimMagicMoment(token: number): boolean {
  if (token === played) return false;
  played = token;
  return true;
}
