import { accountStore } from "@/utils/stores";

/** How many levels are kept, and at most drawn. */
export const WAVEFORM_BARS = 200;

const LOUDEST = 10;
/** Lifts quiet speech, which would hardly show otherwise. */
const CURVE = 0.65;

const silence = (): number[] => Array.from({ length: WAVEFORM_BARS }, () => 0);

/** How loud it was, from 0 to 1, the newest last. */
export const useVoiceLevels = accountStore<{ levels: readonly number[] }>()(() => ({ levels: silence() }));

export function addVoiceLevel(volume: number): void {
  const level = (Math.min(Math.max(volume, 0), LOUDEST) / LOUDEST) ** CURVE;
  useVoiceLevels.setState(({ levels }) => ({ levels: [...levels.slice(1), level] }));
}

export const resetVoiceLevels = () => useVoiceLevels.setState({ levels: silence() });
