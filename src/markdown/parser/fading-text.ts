import type { Block, Span } from "../document";

/** The number of characters that the latest update added, and the number that the one before it added. */
export type Arrival = readonly [latest: number, before: number];

/** Counts the characters that each update adds to a text, which is this long at first. */
export function createArrivalCounter(firstLength: number): (length: number) => Arrival {
  let lengths = [firstLength, firstLength, firstLength];
  return (length) => {
    if (length !== lengths[0]) lengths = [length, lengths[0]!, lengths[1]!];
    const [now = 0, last = 0, beforeLast = 0] = lengths;
    return [Math.max(0, now - last), Math.max(0, last - beforeLast)];
  };
}

function markText(text: string, [latest, before]: Arrival): Span[] {
  const newest = Math.max(0, text.length - latest);
  const newer = Math.max(0, newest - before);
  const pieces: Span[] = [
    { kind: "text", text: text.slice(0, newer) },
    { kind: "fading", age: 1, text: text.slice(newer, newest) },
    { kind: "fading", age: 0, text: text.slice(newest) },
  ];
  return pieces.filter((piece) => "text" in piece && piece.text !== "");
}

/** Links and code don't fade in. */
function markSpans(spans: readonly Span[], arrival: Arrival): Span[] {
  const last = spans.at(-1);
  const rest = spans.slice(0, -1);
  if (last?.kind === "text") return [...rest, ...markText(last.text, arrival)];
  if (last?.kind === "strong" || last?.kind === "emphasis") {
    return [...rest, { ...last, spans: markSpans(last.spans, arrival) }];
  }
  return [...spans];
}

/** Marks the latest characters at the end of a text, so that they can fade in. */
export function markFadingText(blocks: readonly Block[], arrival: Arrival): readonly Block[] {
  const last = blocks.at(-1);
  if (!last || arrival[0] + arrival[1] === 0) return blocks;
  const rest = blocks.slice(0, -1);
  if (last.kind === "paragraph" || last.kind === "heading") {
    return [...rest, { ...last, spans: markSpans(last.spans, arrival) }];
  }
  if (last.kind === "quote") return [...rest, { ...last, blocks: [...markFadingText(last.blocks, arrival)] }];
  const item = last.kind === "list" ? last.items.at(-1) : undefined;
  if (last.kind !== "list" || !item) return blocks;
  const marked = { ...item, blocks: [...markFadingText(item.blocks, arrival)] };
  return [...rest, { ...last, items: [...last.items.slice(0, -1), marked] }];
}
