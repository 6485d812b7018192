import type { Progress, ProgressStepRecord, StreamDelta } from "../../src/api/generated/types.gen.ts";

/** One piece of an answer, before it is cut into deltas. */
export type AnswerPart =
  | { type: "text"; text: string }
  | { type: "reasoning"; text: string }
  /** `takes` is the time for each step in milliseconds. */
  | ({ type: "progress"; steps: readonly ProgressStepRecord[]; takes?: number } & Progress)
  /** The call of a tool, its result, or both. */
  | { type: "tool"; name: string; input?: object; content?: string };

/** A delta, and the milliseconds until the next one. */
export type TimedDelta = { delta: StreamDelta; takes: number };

/** The time between two deltas of a text. Shorter ones would flood the client with frames in a fast answer. */
const FRAME_MS = 16;
const STEP_MS = 650;

function* piecesOf(text: string, charactersPerSecond: number): Generator<string> {
  const size = (charactersPerSecond * FRAME_MS) / 1000;
  let piece = "";
  for (const word of text.match(/\s*\S+\s*?/g) ?? []) {
    piece += word;
    if (piece.length >= size) {
      yield piece;
      piece = "";
    }
  }
  const rest = piece + (/\s*$/.exec(text)?.[0] ?? "");
  if (rest) yield rest;
}

export function* deltasOf(part: AnswerPart, index: number, charactersPerSecond: number): Generator<TimedDelta> {
  if (part.type === "text" || part.type === "reasoning") {
    for (const piece of piecesOf(part.text, charactersPerSecond)) {
      const takes = (piece.length / charactersPerSecond) * 1000;
      yield part.type === "text"
        ? { delta: { type: "text", index, text: piece }, takes }
        : { delta: { type: "reasoning", index, reasoning: piece }, takes };
    }
  } else if (part.type === "progress") {
    const { type: _, steps, takes = STEP_MS, ...progress } = part;
    for (const [place, step] of steps.entries()) {
      const running = { ...step, index: place, values: [], status: "IN_PROGRESS" };
      yield { delta: { type: "progress", index, progress: { ...progress, steps: running } }, takes };
      const done = { ...step, index: place, status: "SUCCESS" };
      yield { delta: { type: "progress", index, progress: { ...progress, steps: done } }, takes: FRAME_MS };
    }
  } else {
    const { content = "" } = part;
    const call = { name: part.name };
    if (part.input) {
      yield {
        delta: { type: "toolCall", index, toolCall: { function: call, arguments: JSON.stringify(part.input) } },
        takes: 0,
      };
    }
    for (let at = 0; at < content.length; at += 400) {
      const delta = content.slice(at, at + 400);
      const result = { function: call, index: 0, toolCallId: `call-${index}`, delta };
      yield { delta: { type: "toolCallResult", index, toolCallResult: result }, takes: FRAME_MS };
    }
  }
}
