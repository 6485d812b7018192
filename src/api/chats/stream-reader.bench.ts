import { FrameReader } from "./stream-frame";

const FRAMES = 50_000;
/** A typical chunk of a fast network. */
const CHUNK_BYTES = 4096;
const ROUNDS = 20;

/** How many frames a second the chat's stream reader handles, and `JSON.parse` alone on the same data. */
export function measureStreamReader(): { readerFramesPerSecond: number; parseFramesPerSecond: number } {
  const data = Array.from({ length: FRAMES }, (_, index) =>
    JSON.stringify({ data: { type: "text", index: 0, text: ` word${index} naïve` } }),
  );
  const bytes = new TextEncoder().encode(data.map((json) => `event: message\ndata: ${json}\n\n`).join(""));
  const chunks: Uint8Array[] = [];
  for (let start = 0; start < bytes.length; start += CHUNK_BYTES) chunks.push(bytes.slice(start, start + CHUNK_BYTES));

  const parseAll = () => {
    for (const json of data) JSON.parse(json);
  };
  const readAll = () => {
    const reader = new FrameReader(() => {});
    chunks.forEach((chunk) => reader.push(chunk));
  };
  // Takes the best of several rounds, because other programs can only make one slower.
  let reading = Infinity;
  let parsing = Infinity;
  for (let round = 0; round < ROUNDS; round += 1) {
    reading = Math.min(reading, secondsFor(readAll));
    parsing = Math.min(parsing, secondsFor(parseAll));
  }
  return { readerFramesPerSecond: FRAMES / reading, parseFramesPerSecond: FRAMES / parsing };
}

function secondsFor(work: () => void): number {
  const start = performance.now();
  work();
  return (performance.now() - start) / 1000;
}
