import { accountStore } from "@/utils/stores";

/** How many volume levels are kept: more bars fit on no screen. */
export const WAVEFORM_BARS = 200;

/** The greatest volume that the recogniser reports. */
const MAX_VOLUME = 10;
/** An exponent below 1 raises the bars of quiet speech, which would hardly be visible otherwise. */
const EXPONENT = 0.65;

const silence = (): number[] => Array.from({ length: WAVEFORM_BARS }, () => 0);

/** The latest volume levels, from 0 to 1, the newest last. */
export const useVoiceLevels = accountStore<{ levels: readonly number[] }>()(() => ({ levels: silence() }));

export function addVoiceLevel(volume: number): void {
  const level = (Math.min(Math.max(volume, 0), MAX_VOLUME) / MAX_VOLUME) ** EXPONENT;
  useVoiceLevels.setState(({ levels }) => ({ levels: [...levels.slice(1), level] }));
}

export const resetVoiceLevels = () => useVoiceLevels.setState({ levels: silence() });
