import type { Block, CellAlignment, ListItem, TableRow } from "../document";
import type { Fence } from "./fences";

/** What has been read of a node. Copies of it share this, so that a text which stays the same is read once. */
export type Memo<Result> = { text?: string; isStreaming?: boolean; result?: Result };

export type RowNode = { text: string; memo: Memo<TableRow> };

/** What has been read of parts that no further line changes. */
export type Settled<Result> = { count: number; results: Result[] };

type LeafContent =
  | { kind: "paragraph" | "html"; text: string; endMark?: string }
  | { kind: "heading"; level: number; text: string }
  | { kind: "footnote"; label: string; text: string }
  /** Indented code has no fence. */
  | { kind: "code"; fence: Fence | null; text: string }
  /** A named formula, such as an "equation", holds its own signs. */
  | { kind: "math"; endMark: string; isNamed: boolean; text: string; isDone: boolean }
  | { kind: "table"; alignments: CellAlignment[]; header: RowNode; rows: RowNode[]; settled: Settled<TableRow> }
  | { kind: "rule" };

/** A block of text. */
export type Leaf = LeafContent & { memo: Memo<Block[]> };

type ContainerContent =
  | { kind: "document" | "quote" }
  | { kind: "list"; sign: string; firstNumber?: number; itemCount: number }
  /** Its blocks are indented so far, or the item ends. */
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
