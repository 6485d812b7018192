import { logger } from "@/utils/logger";

import type { ThreadEvents } from "../generated/types.gen";

export const KNOWN_STREAM_EVENTS = [
  "ad",
  "attachments",
  "error",
  "message",
  "metadata",
  "turnUsage",
  "usage",
] as const satisfies readonly (keyof ThreadEvents)[];

type KnownFrame = { [Event in keyof ThreadEvents]: { event: Event; data: ThreadEvents[Event] } }[keyof ThreadEvents];

/** One event of a turn's stream. */
export type StreamFrame = KnownFrame | { event: "unknown"; name: string; data: unknown };

const knownEvents: ReadonlySet<string> = new Set(KNOWN_STREAM_EVENTS);

/** Nothing for a frame without data, such as a comment. */
export function parseFrame(text: string): StreamFrame | undefined {
  const { event, data } = readFields(text);
  if (data === undefined) return undefined;
  try {
    return frameOf(event, JSON.parse(data));
  } catch (cause) {
    throw new Error(`Zephal sent a malformed ${event} frame.`, { cause });
  }
}

/** The same for what stood last in a stream, which may have been cut off. */
export function parseLastFrame(text: string): StreamFrame | undefined {
  try {
    return parseFrame(text);
  } catch {
    const { event, data = "" } = readFields(text);
    logger.warn({ event, length: data.length }, "WARN/CHAT/TRUNCATED_FRAME_DROPPED");
    return undefined;
  }
}

function readFields(text: string): { event: string; data?: string } {
  let event = "";
  let data: string | undefined;
  for (let start = 0; start < text.length;) {
    const lineFeed = text.indexOf("\n", start);
    const end = lineFeed < 0 ? text.length : lineFeed;
    if (text.startsWith("data:", start)) {
      const line = text.slice(start + 5, end).trimStart();
      data = data === undefined ? line : `${data}\n${line}`;
    } else if (text.startsWith("event:", start)) {
      event = text.slice(start + 6, end).trim();
    }
    start = end + 1;
  }
  return { event, data };
}

/** What the service sends under a known name has the shape of its description. */
const frameOf = (event: string, data: unknown): StreamFrame =>
  knownEvents.has(event) ? ({ event, data } as KnownFrame) : { event: "unknown", name: event, data };
