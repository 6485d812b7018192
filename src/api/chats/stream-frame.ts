import { logger } from "@/utils/logger";

import type { ThreadEvents } from "../generated/types.gen";

/**
 * Cuts a stream of server-sent events into frames, which a blank line ends. The stream comes in pieces that may
 * begin and end anywhere, in the middle of a character too.
 */
export class FrameSplitter {
  private readonly decoder = new TextDecoder();
  private pending = "";
  private heldCarriageReturn = false;
  private endsInLineFeed = false;

  /** The length of the text that is no whole frame yet. */
  get pendingLength(): number {
    return this.pending.length;
  }

  /** Gives the frames that the piece completes. */
  push(bytes: Uint8Array): string[] {
    return this.append(this.decoder.decode(bytes, { stream: true }));
  }

  /** Gives the frames that the end completes, and the rest, which may have been cut off. */
  end(): { frames: string[]; rest: string } {
    return { frames: this.append(this.decoder.decode()), rest: this.pending };
  }

  private append(decoded: string): string[] {
    const text = this.withLineFeeds(decoded);
    // Only the new text is searched, so that a long frame in many pieces costs no more than a short one.
    const completes = text.includes("\n\n") || (this.endsInLineFeed && text.startsWith("\n"));
    if (text !== "") this.endsInLineFeed = text.endsWith("\n");
    this.pending += text;
    if (!completes) return [];
    const frames = this.pending.split("\n\n");
    this.pending = frames.pop() ?? "";
    return frames;
  }

  /** The two characters of a line end may come in two pieces. */
  private withLineFeeds(decoded: string): string {
    let text = this.heldCarriageReturn ? `\r${decoded}` : decoded;
    this.heldCarriageReturn = text.endsWith("\r");
    if (this.heldCarriageReturn) text = text.slice(0, -1);
    return text.includes("\r") ? text.replaceAll("\r\n", "\n") : text;
  }
}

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
