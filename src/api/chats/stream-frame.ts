import { createParser } from "eventsource-parser";
import * as v from "valibot";

import { logger } from "@/utils/logger";

import type { ThreadEvents } from "../generated/types.gen";
import { vThreadEvents } from "../generated/valibot.gen";

type KnownFrame = { [Event in keyof ThreadEvents]: { event: Event; data: ThreadEvents[Event] } }[keyof ThreadEvents];

/** One event of a turn's stream. */
export type StreamFrame = KnownFrame | { event: "unknown"; name: string; data: unknown };

/** A refusal that can't be read is a refusal all the same. */
const CHECKS = { ...vThreadEvents.entries, error: v.fallback(vThreadEvents.entries.error, {}) };
const isKnown = (event: string): event is keyof ThreadEvents => Object.hasOwn(CHECKS, event);

/** Nearly all frames hold one; a whole check of each would cost more than reading it. */
function isTextDelta(data: unknown): boolean {
  const delta = (data as { data?: Record<string, unknown> } | null)?.data;
  return delta?.type === "text" && typeof delta.text === "string" && typeof delta.index === "number";
}

/**
 * Reads a stream of server-sent events. It comes in pieces that may begin and end anywhere, in the middle of a
 * character too. What can't be read is left out: the answer goes on behind it.
 */
export class FrameReader {
  /** How much of the text belongs to no whole frame yet. */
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

  /** Completes the last frame, which may lack its end. */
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
    const { success, output, issues } = v.safeParse(CHECKS[event], data);
    if (success) return { event, data: output } as KnownFrame;
    logger.warn({ event, place: v.getDotPath(issues[0]) }, "WARN/CHAT/ODD_FRAME_DROPPED");
    return undefined;
  }
}
