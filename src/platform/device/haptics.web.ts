/*
 * In a browser nothing is played and the promise resolves, so it never rejects here.
 */
import type * as native from "./haptics";

export type { HapticConstant } from "./haptics";

export const playHaptic: typeof native.playHaptic = async () => {};
