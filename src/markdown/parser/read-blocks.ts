import type { Block, ListItem, Span, TableRow } from "../document";
import {
  isContainer,
  type Container,
  type Leaf,
  type Memo,
  type Settled,
  type Node,
  type RowNode,
} from "./block-nodes";
import { BlockReader } from "./block-reader";
import { readHtml } from "./html-blocks";
import type { LinkTargets } from "./links";
import { readText, type ParagraphReader } from "./long-paragraphs";
import { splitRow } from "./table-rows";

/** So many of the last children may still change. */
const MOST_CHANGED = 3;

export type Reading = { targets: LinkTargets; joinsLines: boolean; readParagraph: ParagraphReader };

function remember<Result extends object>(memo: Memo<Result>, text: string, isStreaming: boolean, read: () => Result) {
  if (memo.text !== text || memo.isStreaming !== isStreaming || !memo.result) {
    Object.assign(memo, { text, isStreaming, result: read() });
  }
  return memo.result!;
}

/** Gives the result of the time before if it holds the same, so that what is drawn from it stays too. */
function keep<Result extends object>(memo: Memo<unknown>, parts: readonly unknown[], create: () => Result): Result {
  const before = memo as { parts?: readonly unknown[]; result?: Result };
  const isSame = before.parts?.length === parts.length && parts.every((part, index) => part === before.parts![index]);
  if (!isSame) Object.assign(before, { parts, result: create() });
  return before.result!;
}

/** Reads parts of which the last few may still change. */
function readGrowing<Part, Result>(
  parts: readonly Part[],
  settled: Settled<Result>,
  isStreaming: boolean,
  read: (part: Part, isStreaming: boolean) => Result[],
): { settled: readonly Result[]; open: Result[] } {
  for (; settled.count < parts.length - MOST_CHANGED; settled.count++) {
    settled.results.push(...read(parts[settled.count]!, false));
  }
  const last = parts.length - settled.count - 1;
  const open = parts.slice(settled.count).flatMap((part, index) => read(part, isStreaming && index === last));
  return { settled: settled.results, open };
}

function readRow({ text, memo }: RowNode, columns: number, isStreaming: boolean, { targets }: Reading): TableRow {
  return remember(memo, text, isStreaming, () => {
    const cells = splitRow(text).slice(0, columns);
    return {
      cells: cells.map((cell, index) =>
        readText(cell, { targets, isStreaming: isStreaming && index === cells.length - 1 }),
      ),
    };
  });
}

/** A formula that never ends is none. */
function readEndlessFormula({ endMark, isNamed, text }: Extract<Leaf, { kind: "math" }>, reading: Reading): Block[] {
  const reader = new BlockReader({ hasFormulas: false });
  const opening = isNamed ? "" : endMark === "$$" ? "$$" : "\\[";
  for (const line of (opening + text.slice(1)).split("\n")) reader.addLine(line);
  return readBlocks(reader.root, false, reading);
}

function readLeaf(node: Leaf, isStreaming: boolean, reading: Reading): Block[] {
  const { targets, joinsLines } = reading;
  const options = { targets, joinsLines, isStreaming };
  const inline = (text: string) => readText(text, options);
  switch (node.kind) {
    case "paragraph":
      return reading.readParagraph(node.text, options);
    case "html":
      return readHtml(node.text, options);
    case "heading":
      return [{ kind: "heading", level: node.level, spans: inline(node.text) }];
    case "footnote": {
      const mark: Span = { kind: "superscript", spans: [{ kind: "text", text: node.label }] };
      return [{ kind: "paragraph", spans: [mark, { kind: "text", text: " " }, ...inline(node.text)] }];
    }
    case "code":
      return [
        {
          kind: "code",
          language: node.fence?.language ?? "",
          text: node.fence ? node.text.replace(/\n$/, "") : node.text.trimEnd(),
        },
      ];
    case "math":
      if (!node.isDone && !isStreaming) return readEndlessFormula(node, reading);
      return node.text.trim() === "" ? [] : [{ kind: "math", text: node.text.trim(), isUnfinished: !node.isDone }];
    case "table": {
      const { alignments } = node;
      const header = readRow(node.header, alignments.length, false, reading);
      const { settled, open } = readGrowing(node.rows, node.settled, isStreaming, (row, isLast) => [
        readRow(row, alignments.length, isLast, reading),
      ]);
      return keep(node.memo, [header, settled.length, ...open], () => [
        { kind: "table", alignments, header, rows: settled.concat(open) },
      ]);
    }
    case "rule":
      return [{ kind: "rule" }];
  }
}

function readItem(node: Extract<Container, { kind: "item" }>, isStreaming: boolean, reading: Reading): ListItem {
  const { isDone, isSpaced } = node;
  const blocks = readBlocks(node, isStreaming, reading);
  return keep(node.memo, blocks, () => ({ isDone, isSpaced, blocks }));
}

function readList(node: Extract<Container, { kind: "list" }>, isStreaming: boolean, reading: Reading): Block[] {
  const items = node.settled as Settled<ListItem>;
  const { settled, open } = readGrowing(node.children, items, isStreaming, (child, isLast) => [
    readItem(child as Extract<Container, { kind: "item" }>, isLast, reading),
  ]);
  return keep(node.memo, [settled.length, ...open], () => [
    { kind: "list", firstNumber: node.firstNumber, items: settled.concat(open) },
  ]);
}

function readNode(node: Node, isStreaming: boolean, reading: Reading): Block[] {
  if (node.kind === "list") return readList(node, isStreaming, reading);
  if (isContainer(node)) {
    const blocks = readBlocks(node, isStreaming, reading);
    return keep(node.memo, blocks, () => [{ kind: "quote", blocks }]);
  }
  if (node.kind === "table") return readLeaf(node, isStreaming, reading);
  return remember(node.memo, "text" in node ? node.text : "", isStreaming, () => readLeaf(node, isStreaming, reading));
}

/** The blocks that a document, a quote or an item holds. */
export function readBlocks(node: Container, isStreaming: boolean, reading: Reading): Block[] {
  const blocks = node.settled as Settled<Block>;
  const { settled, open } = readGrowing(node.children, blocks, isStreaming, (child, isLast) =>
    readNode(child, isLast, reading),
  );
  return settled.concat(open);
}
