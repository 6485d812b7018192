/** Long enough for a closing menu or sheet to be out of the way. */
const SETTLED_MS = 300;

/** Runs the work once the current press and the motion that answers it are over. Gives the way to call it off. */
export function afterInteractions(work: () => void): () => void {
  const timer = setTimeout(work, SETTLED_MS);
  return () => clearTimeout(timer);
}
