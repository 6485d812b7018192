/** Where in a sweep a pulse is felt, and how strongly. */
const PULSES = [
  { at: 0.28, level: 0 },
  { at: 0.4, level: 1 },
  { at: 0.52, level: 2 },
  { at: 0.64, level: 1 },
  { at: 0.76, level: 0 },
];

/** Before the first pulse of a sweep. */
export const NO_BEAT = -1;

type Beats = { levels: number[]; lastBeat: number };

/** The pulses that a frame has passed, from the clock's value in the frame before. */
export function beatsPassed(now: number, before: number | null, lastBeat: number): Beats {
  "worklet";
  if (before === null) return { levels: [], lastBeat };
  if (now < before) return { levels: [], lastBeat: NO_BEAT };
  const passed = PULSES.filter(({ at }, beat) => beat > lastBeat && now >= at);
  return { levels: passed.map(({ level }) => level), lastBeat: lastBeat + passed.length };
}
