/*
 * Turns the tree of nodes that a BlockReader builds into the blocks of a document. Reading starts
 * at readBlocks, which passes each child to readNode; quotes and lists lead back to readBlocks for
 * what they hold, and leaves end in the text readers of the context. Results are kept on the nodes
 * themselves, so when the same tree is read again after it has grown, mostly its end is read anew.
 * This relies on children before the last three staying as they are. Only the last child on each
 * level counts as streaming.
 */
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
import type { ParagraphReader, TextReader } from "./long-paragraphs";
import { splitCells } from "./table-rows";

/** This many children at the end may still be changed by the next lines. All before them are settled. */
const OPEN_CHILDREN = 3;

/**
 * The memos compare only isCut of these, so a tree needs the same targets and joinsLines at each
 * reading, or results already kept would still follow the former ones.
 */
export type Context = {
  targets: LinkTargets;
  joinsLines: boolean;
  isCut: boolean;
  readParagraph: ParagraphReader;
  readText: TextReader;
  /**
   * A reader made by createTextReader reuses pieces by their text alone, whatever the options.
   * HTML is read with other options, so it has a reader of its own.
   */
  readHtmlText: TextReader;
};

function memoize<Result extends object>(
  memo: Memo<Result>,
  text: string,
  isStreaming: boolean,
  { isCut }: Context,
  read: () => Result,
) {
  // The same text can give another result once it no longer streams, because markup that was
  // hidden as incomplete is then shown.
  if (memo.text !== text || memo.isStreaming !== isStreaming || memo.isCut !== isCut || !memo.result) {
    Object.assign(memo, { text, isStreaming, isCut, result: read() });
  }
  return memo.result!;
}

/** Returns the previous result if its parts are the same, so that its views aren't rendered again. */
function reuseIfSame<Result extends object>(
  memo: Memo<unknown>,
  parts: readonly unknown[],
  create: () => Result,
): Result {
  const before = memo as { parts?: readonly unknown[]; result?: Result };
  // Parts are compared by identity, so this works only if the parts themselves were reused.
  // Without earlier parts the length is undefined, so even an empty list creates a result the
  // first time.
  const isSame = before.parts?.length === parts.length && parts.every((part, index) => part === before.parts![index]);
  if (!isSame) Object.assign(before, { parts, result: create() });
  return before.result!;
}

/** Reads parts one by one. Those that can't change any more are read only once. */
function readGrowing<Part, Result>(
  parts: readonly Part[],
  settled: Settled<Result>,
  isStreaming: boolean,
  read: (part: Part, isStreaming: boolean) => Result[],
): { settled: readonly Result[]; open: Result[] } {
  // With five parts and none settled, the first two are settled here and three stay open. The
  // count is of parts, not results, as one paragraph can give several blocks.
  for (; settled.count < parts.length - OPEN_CHILDREN; settled.count++) {
    settled.results.push(...read(parts[settled.count]!, false));
  }
  // An index within the open parts: with five parts and two settled it is 2.
  const last = parts.length - settled.count - 1;
  const open = parts.slice(settled.count).flatMap((part, index) => read(part, isStreaming && index === last));
  return { settled: settled.results, open };
}

function readRow({ text, memo }: RowNode, columns: number, isStreaming: boolean, context: Context): TableRow {
  const { targets, isCut, readText } = context;
  return memoize(memo, text, isStreaming, context, () => {
    const cells = splitCells(text, columns);
    return {
      cells: cells.map((cell, index) =>
        readText(cell, { targets, isCut, isStreaming: isStreaming && index === cells.length - 1 }),
      ),
    };
  });
}

/** A formula without an end is read as normal text. */
function readUnclosedFormula(
  { endMark, isEnvironment, text }: Extract<Leaf, { kind: "formula" }>,
  context: Context,
): Block[] {
  const reader = new BlockReader({ hasFormulas: false });
  // The first character of the text gives way to the opening mark, so "$$" and "\nx" become "$$x".
  // The new reader has formulas turned off, so that this mark doesn't lead here again.
  const opening = isEnvironment ? "" : endMark === "$$" ? "$$" : "\\[";
  for (const line of (opening + text.slice(1)).split("\n")) reader.addLine(line);
  return readBlocks(reader.root, false, context);
}

function readLeaf(node: Leaf, isStreaming: boolean, context: Context): Block[] {
  const { targets, joinsLines, isCut } = context;
  const options = { targets, joinsLines, isCut, isStreaming };
  const inline = (text: string) => context.readText(text, options);
  switch (node.kind) {
    case "paragraph":
      return context.readParagraph(node.text, options);
    case "html":
      return readHtml(node.text, options, context.readHtmlText);
    case "heading":
      return [{ kind: "heading", level: node.level, spans: inline(node.text) }];
    case "footnote": {
      const mark: Span = { kind: "superscript", spans: [{ kind: "text", text: node.label }] };
      return [{ kind: "paragraph", spans: [mark, { kind: "text", text: " " }, ...inline(node.text)] }];
    }
    case "code":
      // Fenced code loses one line break at its end, so "a\n\n" keeps an empty line. Other code
      // loses all space there.
      return [
        {
          kind: "code",
          language: node.fence?.language ?? "",
          text: node.fence ? node.text.replace(/\n$/, "") : node.text.trimEnd(),
        },
      ];
    case "formula":
      // The end can still arrive only while this is the last node of a streaming text that isn't
      // cut.
      if (!node.isDone && (!isStreaming || isCut)) return readUnclosedFormula(node, context);
      return node.text.trim() === "" ? [] : [{ kind: "formula", text: node.text.trim(), isUnfinished: !node.isDone }];
    case "table": {
      const { alignments } = node;
      const header = readRow(node.header, alignments.length, false, context);
      const { settled, open } = readGrowing(node.rows, node.settled, isStreaming, (row, isLast) => [
        readRow(row, alignments.length, isLast, context),
      ]);
      // Settled results are only ever appended to, so their number is enough to tell whether they
      // changed.
      return reuseIfSame(node.memo, [header, settled.length, ...open], () => [
        { kind: "table", alignments, header, rows: settled.concat(open) },
      ]);
    }
    case "rule":
      return [{ kind: "rule" }];
  }
}

/**
 * The same object comes back while the blocks are the same, which lets readList find its own parts
 * unchanged.
 */
function readItem(node: Extract<Container, { kind: "item" }>, isStreaming: boolean, context: Context): ListItem {
  const { isDone, isSpaced } = node;
  const blocks = readBlocks(node, isStreaming, context);
  return reuseIfSame(node.memo, blocks, () => ({ isDone, isSpaced, blocks }));
}

function readList(node: Extract<Container, { kind: "list" }>, isStreaming: boolean, context: Context): Block[] {
  const items = node.settled as Settled<ListItem>;
  const { settled, open } = readGrowing(node.children, items, isStreaming, (child, isLast) => [
    readItem(child as Extract<Container, { kind: "item" }>, isLast, context),
  ]);
  return reuseIfSame(node.memo, [settled.length, ...open], () => [
    { kind: "list", firstNumber: node.firstNumber, items: settled.concat(open) },
  ]);
}

function readNode(node: Node, isStreaming: boolean, context: Context): Block[] {
  if (node.kind === "list") return readList(node, isStreaming, context);
  if (isContainer(node)) {
    const blocks = readBlocks(node, isStreaming, context);
    return reuseIfSame(node.memo, blocks, () => [{ kind: "quote", blocks }]);
  }
  // A table grows by rows that have memos of their own, and readLeaf compares those instead of a
  // text.
  if (node.kind === "table") return readLeaf(node, isStreaming, context);
  const text = "text" in node ? node.text : "";
  return memoize(node.memo, text, isStreaming, context, () => readLeaf(node, isStreaming, context));
}

/** Reads the blocks within a document, a quote or a list item. */
export function readBlocks(node: Container, isStreaming: boolean, context: Context): Block[] {
  const blocks = node.settled as Settled<Block>;
  const { settled, open } = readGrowing(node.children, blocks, isStreaming, (child, isLast) =>
    readNode(child, isLast, context),
  );
  // This makes a copy. The settled array itself grows later, and reuseIfSame would then compare it
  // with itself and miss the change.
  return settled.concat(open);
}
