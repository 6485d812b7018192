/** After this time, the other formulas wait until the app has done what else is due. */
const SLICE_MS = 8;
/** What a task changes is drawn after the slice, so there must not be many. */
const MOST_IN_SLICE = 8;

let sliceEnd: number | undefined;
let isStarted = false;

/** The tasks of formulas that wait. */
const waiting = new Set<() => void>();
/** Those that have come since the last slice, in the order of the text. */
const added = new Set<() => void>();

/** Whether formulas may still change the heights of texts. */
export const areFormulasWaiting = () => waiting.size > 0 || added.size > 0;

/** Begins a slice of time unless one has begun. Those that wait get the next one. */
function beginSlice(): number {
  if (sliceEnd === undefined) {
    sliceEnd = performance.now() + SLICE_MS;
    setTimeout(runWaiting);
  }
  return sliceEnd;
}

/** Asks for time to typeset a formula at once. Returns false if it has to wait. */
export const claimTime = (): boolean => performance.now() < beginSlice();

function runWaiting(): void {
  sliceEnd = undefined;
  // A chat opens at its end, so the last formula of a text is the first to be seen.
  for (const task of [...added].reverse()) waiting.add(task);
  added.clear();
  let count = 0;
  for (const task of waiting) {
    if (!claimTime() || ++count > MOST_IN_SLICE) return;
    waiting.delete(task);
    task();
  }
}

/** Runs what waits, and from now on also what is added. */
export function startQueue(): void {
  isStarted = true;
  runWaiting();
}

/** Runs a task when there is time for it. Returns a function that withdraws it. */
export function runLater(task: () => void): () => void {
  added.add(task);
  if (isStarted) beginSlice();
  return () => {
    waiting.delete(task);
    added.delete(task);
  };
}
