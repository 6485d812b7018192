import { deviceStore } from "@/utils/stores";

/** Counts the times that magic was switched on: each is celebrated once. */
export const useMagicMoment = deviceStore<{ token: number }>()(() => ({ token: 0 }));

export const celebrateMagic = () => useMagicMoment.setState(({ token }) => ({ token: token + 1 }));

let played = 0;

/** Whether this moment is still to be celebrated; asking takes it. */
export function claimMagicMoment(token: number): boolean {
  if (token === played) return false;
  played = token;
  return true;
}
