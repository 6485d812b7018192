/** Longer than a menu or sheet takes to close. */
const SETTLED_MS = 300;

/** Runs the work once the animations of the current press are over. Returns a function that cancels it. */
export function afterInteractions(work: () => void): () => void {
  const timer = setTimeout(work, SETTLED_MS);
  return () => clearTimeout(timer);
}
