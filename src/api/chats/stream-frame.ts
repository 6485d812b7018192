import { createParser } from "eventsource-parser";
import * as v from "valibot";

import { logger } from "@/utils/logger";

import type { ThreadEvents } from "../generated/types.gen";
import { vThreadEvents } from "../generated/valibot.gen";

type KnownFrame = { [Event in keyof ThreadEvents]: { event: Event; data: ThreadEvents[Event] } }[keyof ThreadEvents];

/** One event of a turn's stream. */
export type StreamFrame = KnownFrame | { event: "unknown"; name: string; data: unknown };

/** An error event must end the turn even if its data are invalid, so they are read as empty then. */
const SCHEMAS = { ...vThreadEvents.entries, error: v.fallback(vThreadEvents.entries.error, {}) };
const isKnown = (event: string): event is keyof ThreadEvents => Object.hasOwn(SCHEMAS, event);

/** Most frames are text deltas. Checking them with the schema would take longer than parsing them. */
function isTextDelta(data: unknown): boolean {
  const delta = (data as { data?: Record<string, unknown> } | null)?.data;
  return delta?.type === "text" && typeof delta.text === "string" && typeof delta.index === "number";
}

/**
 * Reads a stream of server-sent events from chunks, which may end anywhere, even inside a character. Drops frames that
 * can't be read, so that the rest of the answer still arrives.
 */
export class FrameReader {
  /** The length of the text received after the last complete frame. */
  pendingLength = 0;
  private readonly decoder = new TextDecoder();
  private readonly parser = createParser({
    onEvent: ({ event = "", data }) => {
      const frame = this.read(event, data);
      if (frame) this.onFrame(frame);
    },
  });
  private isAtEnd = false;

  constructor(private readonly onFrame: (frame: StreamFrame) => void) {}

  push(bytes: Uint8Array): void {
    const text = this.decoder.decode(bytes, { stream: true });
    const lastEnd = text.lastIndexOf("\n\n");
    this.pendingLength = lastEnd < 0 ? this.pendingLength + text.length : text.length - lastEnd - 2;
    this.parser.feed(text);
  }

  /** Reads the last frame even if the blank line after it is missing. */
  end(): void {
    this.isAtEnd = true;
    this.parser.feed(`${this.decoder.decode()}\n\n`);
  }

  private read(event: string, text: string): StreamFrame | undefined {
    let data: unknown;
    try {
      data = JSON.parse(text);
    } catch {
      const context = { event, length: text.length };
      if (this.isAtEnd) logger.warn(context, "WARN/CHAT/TRUNCATED_FRAME_DROPPED");
      else logger.warn(context, "WARN/CHAT/MALFORMED_FRAME_DROPPED");
      return undefined;
    }
    if (!isKnown(event)) return { event: "unknown", name: event, data };
    if (event === "message" && isTextDelta(data)) return { event, data } as KnownFrame;
    const { success, output, issues } = v.safeParse(SCHEMAS[event], data);
    if (success) return { event, data: output } as KnownFrame;
    logger.warn({ event, place: v.getDotPath(issues[0]) }, "WARN/CHAT/INVALID_FRAME_DROPPED");
    return undefined;
  }
}
