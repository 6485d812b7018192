import { WAVEFORM_BARS } from "./voice-levels";

export const BAR_WIDTH = 3;
export const BAR_GAP = 3;
export const WAVEFORM_HEIGHT = 26;
/** A bar in silence. */
export const LOWEST_BAR = 3;

/** As many bars as fit side by side. */
export const barCount = (width: number): number =>
  Math.min(WAVEFORM_BARS, Math.floor((width + BAR_GAP) / (BAR_WIDTH + BAR_GAP)));

/** "0:07" */
export const elapsedText = (seconds: number): string =>
  `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;
