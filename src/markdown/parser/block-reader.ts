import { container, createSettled, isContainer, leaf, type Container, type Leaf, type Node } from "./block-nodes";
import { withoutOverrides } from "./characters";
import { closesFence, openFence } from "./fences";
import { beginsFormula, isBracketedText, isFormula } from "./formulas";
import { readDefinition } from "./links";
import { MOST_COLUMNS, readAlignments, splitRow } from "./table-rows";

/** This much of a line tells whether it is code. */
export const LINE_START_LENGTH = 200;

/** Quotes and lists that are nested more deeply are flattened, which limits how deep the views nest. */
const MOST_NESTING = 20;

/** Most lines. They begin no block, so the patterns below, which take a phone long, needn't be tried. */
const PLAIN = /^[a-zA-Z\u00c0-\uffff]/;
const HEADING = /^(#{1,6})(?:[ \t]+(.*)|)$/;
const RULE = /^(?:(?:\*[ \t]*){3,}|(?:-[ \t]*){3,}|(?:_[ \t]*){3,})$/;
const UNDERLINE = /^(?:=+|-+)[ \t]*$/;
const ITEM = /^([-*+]|(\d{1,9})[.)])( +|$)/;
const TASK = /^\[([ xX])\] +(?=\S)/;
const FOOTNOTE = /^\[\^([^\]\s]{1,20})\]:[ \t]*(.*)$/;
const HTML =
  /^<(?:!--|\/?(?:address|article|aside|blockquote|center|details|dialog|div|dl|fieldset|figcaption|figure|footer|form|h[1-6]|header|hr|iframe|li|main|nav|ol|p|pre|section|summary|table|tbody|td|tfoot|th|thead|tr|ul)(?=[\s/>]|$))/i;
const TABLE_OR_LIST = /^<(?:table|[uo]l)[\s>]/i;
const CONTAINER_PREFIX = /^(?:[ \t>]|[-*+](?=[ \t])|\d{1,9}[.)](?=[ \t]))+/;

const isBlank = (text: string) => text.trim() === "";

/** Lines from Windows end with "\r\n". */
const cleanLine = (line: string) => withoutOverrides(line.endsWith("\r") ? line.slice(0, -1) : line);

function indentOf(text: string): number {
  let indent = 0;
  while (text[indent] === " ") indent++;
  return indent;
}

/** Replaces the tabs before a line's text by spaces, up to the next multiple of 4 columns. */
function expandTabs(line: string): string {
  if (!line.includes("\t")) return line;
  const start = CONTAINER_PREFIX.exec(line)?.[0] ?? "";
  let expanded = "";
  for (const character of start) expanded += character === "\t" ? " ".repeat(4 - (expanded.length % 4)) : character;
  return expanded + line.slice(start.length);
}

function withoutClosingHashes(text: string): string {
  const trimmed = text.trimEnd();
  let end = trimmed.length;
  while (trimmed[end - 1] === "#") end--;
  return end === 0 || /[ \t]/.test(trimmed[end - 1]!) ? trimmed.slice(0, end).trim() : trimmed.trim();
}

const FORMULA =
  /^(?:\$\$(?!\$)|\\\[|\\begin\{((?:equation|align|alignat|gather|multline|eqnarray|cases|[bBpvV]?matrix)\*?)\})/;

/**
 * Whether only a punctuation mark follows a formula. It is drawn with the formula, since it would stand alone below.
 */
const isFormulaEnd = (text: string) => /^[.,;:!?。，；：！？]?$/.test(text.trim());

/** Whether the line below a "$$" belongs to a formula. If not, the "$$" was a price range. */
const continuesFormula = (line: string) => line.startsWith("$$") || beginsFormula(`\n${line.split("$$", 1)[0]}`);

type ReaderOptions = {
  /** If false, formulas are read as plain text. */
  hasFormulas?: boolean;
  /** Keeps only the blocks that are still open, for callers that need the position in the text, not its blocks. */
  isOutline?: boolean;
};

/**
 * Builds the tree of blocks line by line. A line can change only the blocks that are still open at the end, so reading
 * one takes no longer in a long text.
 */
export class BlockReader {
  readonly root = container({ kind: "document" });
  readonly targets = new Map<string, string>();
  /** From the document to the innermost container that is open. */
  private path: Container[] = [this.root];
  private leaf: Leaf | null = null;
  private isAfterBlank = false;

  constructor(private readonly options: ReaderOptions = {}) {}

  /** A copy that can read on without changing this one. */
  fork(): BlockReader {
    const copy = new BlockReader(this.options);
    const path = this.path.map((node): Container => ({ ...node, children: node.children.slice() }));
    path.forEach((node, index) => {
      const next = path[index + 1];
      if (next) node.children[node.children.length - 1] = next;
    });
    const leaf = this.leaf && { ...this.leaf };
    if (leaf?.kind === "table") leaf.rows = leaf.rows.slice();
    if (leaf) path.at(-1)!.children.splice(-1, 1, leaf);
    this.targets.forEach((url, label) => copy.targets.set(label, url));
    return Object.assign(copy, { root: path[0], path, leaf, isAfterBlank: this.isAfterBlank });
  }

  /** The text block that the next line may continue. */
  get openLeaf(): Leaf | null {
    return this.leaf;
  }

  /** The top-level list that the next line may continue. */
  get openList(): Extract<Container, { kind: "list" }> | undefined {
    const [, first] = this.path;
    return first?.kind === "list" ? first : undefined;
  }

  addLine(source: string): void {
    const line = cleanLine(source);
    const isPlainCode = this.path.length === 1 && this.leaf?.kind === "code" && this.leaf.fence;
    const { depth, rest } = this.matchContainers(isPlainCode ? line : expandTabs(line));
    const continuesAll = depth === this.path.length;
    if (continuesAll && this.leaf && this.addVerbatim(this.leaf, rest)) this.isAfterBlank = isBlank(rest);
    else if (isBlank(rest)) {
      this.closeTo(depth);
      this.isAfterBlank = true;
    } else {
      this.addText(rest, depth, continuesAll);
      this.isAfterBlank = false;
    }
  }

  /** Adds a line to the innermost container. It needs no indentation or ">". */
  addLineWithin(text: string): void {
    this.addText(text, this.path.length, true);
  }

  /** Whether a line, of which this is the beginning, is part of fenced code. The fences count. */
  isCode(source: string): boolean {
    const { depth, rest } = this.matchContainers(expandTabs(cleanLine(source.slice(0, LINE_START_LENGTH))));
    if (depth === this.path.length && this.leaf?.kind === "code" && this.leaf.fence) return true;
    let text = rest;
    for (;;) {
      const inner = text.trimStart().replace(/^>/, "").replace(ITEM, "");
      if (inner === text.trimStart()) break;
      text = inner;
    }
    return openFence(text) !== null;
  }

  /** Finds how many of the open containers a line continues, and the rest of the line. */
  private matchContainers(line: string): { depth: number; rest: string } {
    let rest = line;
    let depth = 1;
    for (; depth < this.path.length; depth++) {
      const node = this.path[depth]!;
      if (node.kind === "quote") {
        const indent = indentOf(rest);
        if (indent > 3 || rest[indent] !== ">") break;
        rest = rest.slice(rest[indent + 1] === " " ? indent + 2 : indent + 1);
      } else if (node.kind === "item") {
        if (isBlank(rest)) {
          if (node.children.length === 0) break;
        } else if (indentOf(rest) < node.indent) break;
        rest = rest.slice(node.indent);
      }
    }
    return { depth, rest };
  }

  /**
   * Adds a line to an open block whose text isn't parsed as markdown. Returns false if the line doesn't belong to it.
   */
  private addVerbatim(leaf: Leaf, line: string): boolean {
    switch (leaf.kind) {
      case "code": {
        const { fence } = leaf;
        if (fence && closesFence(fence, line)) this.leaf = null;
        else if (fence) leaf.text += `${line.slice(Math.min(fence.indent, indentOf(line)))}\n`;
        else if (isBlank(line) || indentOf(line) >= 4) leaf.text += `${line.slice(4)}\n`;
        else return false;
        return true;
      }
      case "formula":
        if (leaf.text === "\n") {
          if (isBlank(line)) return true;
          if (leaf.endMark === "$$" && !continuesFormula(line)) {
            this.undoFormula();
            return false;
          }
        }
        this.addFormulaLine(leaf, line);
        return true;
      case "html":
        if (!leaf.endMark) return false;
        leaf.text += `\n${line}`;
        if (line.includes(leaf.endMark)) this.leaf = null;
        return true;
      default:
        return false;
    }
  }

  private addFormulaLine(leaf: Extract<Leaf, { kind: "formula" }>, line: string): void {
    const end = line.indexOf(leaf.endMark);
    if (end < 0) {
      leaf.text += `\n${line}`;
      return;
    }
    const afterEnd = end + leaf.endMark.length;
    const after = line.slice(afterEnd);
    const content = line.slice(0, leaf.isEnvironment ? afterEnd : end);
    leaf.text = `${leaf.text}\n${content}`.trimEnd() + (isFormulaEnd(after) ? after.trim() : "");
    leaf.isDone = true;
    // The text may be the same as before its end arrived.
    leaf.memo = {};
    this.leaf = null;
    if (!isFormulaEnd(after)) this.addText(after.trim(), this.path.length, true);
  }

  /** Turns the "$$" on the line above into text. */
  private undoFormula(): void {
    this.path.at(-1)!.children.pop();
    this.addNode(leaf({ kind: "paragraph", text: "$$" }), this.path.length);
    if (this.isAfterBlank) this.leaf = null;
  }

  private closeTo(depth: number): void {
    this.leaf = null;
    this.path.length = depth;
  }

  private addNode(node: Node, depth: number): void {
    const isInList = this.path[depth - 1]!.kind === "list" && node.kind !== "item";
    this.closeTo(isInList ? depth - 1 : depth);
    const { children } = this.path.at(-1)!;
    if (this.options.isOutline) children.length = 0;
    children.push(node);
    if (isContainer(node)) this.path.push(node);
    else if (node.kind !== "heading" && node.kind !== "rule") this.leaf = node;
  }

  /** Reads the rest of a line: it may open further containers, and adds to a text block or begins one. */
  private addText(line: string, from: number, continuesAll: boolean): void {
    let rest = line;
    let depth = from;
    let paragraph = this.leaf?.kind === "paragraph" || this.leaf?.kind === "footnote" ? this.leaf : null;
    const isFull = this.path.length > MOST_NESTING;
    for (let isFirst = true; ; isFirst = false) {
      if (isFull) rest = rest.trimStart();
      if (PLAIN.test(rest) && this.leaf?.kind !== "table") break;
      const indent = indentOf(rest);
      if (indent >= 4) {
        // An indented line is code, unless it continues the paragraph above it.
        const isText = paragraph !== null || (this.leaf?.kind === "html" && continuesAll);
        if (isText || this.path[depth - 1]!.children.at(-1)?.kind === "footnote") break;
        return this.addNode(leaf({ kind: "code", fence: null, text: `${rest.slice(4)}\n` }), depth);
      }
      const text = rest.slice(indent);
      if (text[0] === ">") {
        if (depth <= MOST_NESTING) {
          rest = text.slice(text[1] === " " ? 2 : 1);
          this.addNode(container({ kind: "quote" }), depth);
        } else rest = text.replace(/^[> ]+/, "");
      } else {
        const open = continuesAll && isFirst ? paragraph : null;
        const item = RULE.test(text) ? null : ITEM.exec(text);
        const isItem =
          item && (depth <= MOST_NESTING || (isFirst && isFull)) && !(open && !canInterruptParagraph(item, text));
        if (!isItem) {
          if (this.addBlock(text, indent, depth, open)) return;
          break;
        }
        rest = this.addItem(item, text, indent, depth);
      }
      depth = this.path.length;
      paragraph = null;
      if (isBlank(rest)) return;
    }
    if (paragraph) paragraph.text += `\n${rest.trimStart()}`;
    else if (this.leaf?.kind === "html" && continuesAll) this.leaf.text += `\n${rest}`;
    else this.addNode(leaf({ kind: "paragraph", text: rest.trimStart() }), depth);
  }

  /** Adds a list item, and a list if none with the same marker is open. Returns the text of the item. */
  private addItem([marker, sign = "", number]: RegExpExecArray, text: string, indent: number, from: number): string {
    let depth = from;
    const kind = sign.at(-1)!;
    let list = this.path[depth - 1]!;
    // Nested too deeply: the item becomes a sibling of its parent.
    const parent = depth > MOST_NESTING && list.kind === "item" ? this.path[depth - 2] : undefined;
    const outer = parent ? (list as Extract<Container, { kind: "item" }>).indent : 0;
    if (parent) {
      list = parent;
      depth--;
    }
    if (list.kind !== "list" || (list.markerType !== kind && !parent)) {
      this.addNode(
        container({
          kind: "list",
          markerType: kind,
          firstNumber: number === undefined ? undefined : Number(number),
          itemCount: 0,
        }),
        list.kind === "list" ? depth - 1 : depth,
      );
      depth = this.path.length;
    }
    const isSpaced = this.isAfterBlank && this.path[depth - 1]!.children.length > 0;
    const content = text.slice(sign.length);
    const spaces = indentOf(content);
    const padding = isBlank(content) || spaces > 4 ? 1 : spaces;
    // A number always counts as one digit, so that the same indentation works below the items 9 and 10.
    const width = (number === undefined ? 1 : 2) + padding;
    const rest = marker === text ? "" : content.slice(padding);
    const [box = "", check = ""] = TASK.exec(rest) ?? [];
    const isDone = box ? check !== " " : undefined;
    (this.path[depth - 1] as Extract<Container, { kind: "list" }>).itemCount++;
    this.addNode(container({ kind: "item", indent: outer + indent + width, isSpaced, isDone }), depth);
    return rest.slice(box.length);
  }

  /**
   * Adds the block that a line begins, or the heading or table that it makes of the line above. Returns false for plain
   * text.
   */
  private addBlock(text: string, indent: number, depth: number, paragraph: Leaf | null): boolean {
    const add = (node: Leaf) => {
      this.addNode(node, depth);
      return true;
    };
    const fence = openFence(text);
    if (fence) return add(leaf({ kind: "code", fence: { ...fence, indent }, text: "" }));
    const heading = HEADING.exec(text);
    if (heading) {
      return add(leaf({ kind: "heading", level: heading[1]!.length, text: withoutClosingHashes(heading[2] ?? "") }));
    }
    if (paragraph?.kind === "paragraph" && this.endParagraph(paragraph, text, depth)) return true;
    if (RULE.test(text)) return add(leaf({ kind: "rule" }));
    if (HTML.test(text)) {
      // These tags belong to the table or list above.
      if (this.leaf?.kind === "html" && depth === this.path.length && TABLE_OR_LIST.test(this.leaf.text)) return false;
      const endMark = text.startsWith("<!--") ? "-->" : undefined;
      add(leaf({ kind: "html", text, endMark }));
      if (endMark && text.includes(endMark)) this.leaf = null;
      return true;
    }
    if (this.options.hasFormulas !== false && this.beginFormula(text, depth)) return true;
    if (this.leaf?.kind === "table" && depth === this.path.length) {
      this.leaf.rows.push({ text, memo: {} });
      return true;
    }
    const footnote = FOOTNOTE.exec(text);
    if (footnote) return add(leaf({ kind: "footnote", label: footnote[1]!, text: footnote[2]! }));
    const definition = this.leaf?.kind === "paragraph" ? undefined : readDefinition(text);
    if (!definition) return false;
    this.closeTo(this.path[depth - 1]!.kind === "list" ? depth - 1 : depth);
    if (!this.targets.has(definition.label)) this.targets.set(definition.label, definition.url);
    return true;
  }

  /** A line may turn the paragraph above it into a heading or a table's header. */
  private endParagraph(paragraph: Extract<Leaf, { kind: "paragraph" | "html" }>, text: string, depth: number): boolean {
    const siblings = this.path[depth - 1]!.children;
    if (UNDERLINE.test(text)) {
      siblings.pop();
      this.addNode(leaf({ kind: "heading", level: text[0] === "=" ? 1 : 2, text: paragraph.text.trim() }), depth);
      return true;
    }
    const alignments = readAlignments(text);
    if (!alignments) return false;
    const start = paragraph.text.lastIndexOf("\n") + 1;
    const header = paragraph.text.slice(start);
    if (splitRow(header).length !== alignments.length) return false;
    if (start === 0) siblings.pop();
    else paragraph.text = paragraph.text.slice(0, start - 1);
    this.addNode(
      leaf({
        kind: "table",
        alignments: alignments.slice(0, MOST_COLUMNS),
        header: { text: header, memo: {} },
        rows: [],
        settled: createSettled(),
      }),
      depth,
    );
    return true;
  }

  private beginFormula(text: string, depth: number): boolean {
    const [mark, name] = FORMULA.exec(text) ?? [];
    if (!mark) return false;
    const endMark = name ? `\\end{${name}}` : mark === "$$" ? "$$" : "\\]";
    const end = text.indexOf(endMark, mark.length);
    const content = text.slice(mark.length, end < 0 ? undefined : end);
    if (mark === "$$" && !(end >= 0 ? isFormula(content) : isBlank(content) || beginsFormula(content))) return false;
    const isInline =
      end >= 0 && (!isFormulaEnd(text.slice(end + endMark.length)) || isBracketedText(text.slice(0, end)));
    if (isInline && !name) return false;
    this.addNode(leaf({ kind: "formula", endMark, isEnvironment: name !== undefined, text: "", isDone: false }), depth);
    this.addFormulaLine(this.leaf as Extract<Leaf, { kind: "formula" }>, name ? text : text.slice(mark.length));
    return true;
  }
}

/** Within a paragraph, only an item with a dash or the number 1 begins a list: "2026. That was" is plain text. */
const canInterruptParagraph = ([marker, , number]: RegExpExecArray, text: string) =>
  marker !== text && (number === undefined || Number(number) === 1);
