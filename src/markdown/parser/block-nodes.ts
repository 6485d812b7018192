import type { Block, CellAlignment, ListItem, TableRow } from "../document";
import type { Fence } from "./fences";

/** The last result for a node's text. Forked readers share it, so that an unchanged text is read only once. */
export type Memo<Result> = { text?: string; isStreaming?: boolean; isCut?: boolean; result?: Result };

export type RowNode = { text: string; memo: Memo<TableRow> };

/** The results of children that no further line can change. */
export type Settled<Result> = { count: number; results: Result[] };

type LeafContent =
  | { kind: "paragraph" | "html"; text: string; endMark?: string }
  | { kind: "heading"; level: number; text: string }
  | { kind: "footnote"; label: string; text: string }
  /** Indented code has no fence. */
  | { kind: "code"; fence: Fence | null; text: string }
  /** The text of an environment includes its "\begin" and "\end". */
  | { kind: "formula"; endMark: string; isEnvironment: boolean; text: string; isDone: boolean }
  | { kind: "table"; alignments: CellAlignment[]; header: RowNode; rows: RowNode[]; settled: Settled<TableRow> }
  | { kind: "rule" };

/** A block that holds text, not other blocks. */
export type Leaf = LeafContent & { memo: Memo<Block[]> };

type ContainerContent =
  | { kind: "document" | "quote" }
  | { kind: "list"; markerType: string; firstNumber?: number; itemCount: number }
  /** A line that is indented less than `indent` ends the item. */
  | { kind: "item"; indent: number; isSpaced: boolean; isDone?: boolean };

export type Container = ContainerContent & {
  children: Node[];
  memo: Memo<Block[] | ListItem>;
  settled: Settled<Block | ListItem>;
};

export type Node = Container | Leaf;

export const isContainer = (node: Node): node is Container => "children" in node;

export const createSettled = () => ({ count: 0, results: [] });
export const leaf = (content: LeafContent): Leaf => ({ ...content, memo: {} });
export const container = (content: ContainerContent): Container => ({
  ...content,
  children: [],
  memo: {},
  settled: createSettled(),
});
