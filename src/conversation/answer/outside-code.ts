import { BlockReader } from "@/markdown/reading/block-reader";
import { findCodeSpans } from "@/markdown/reading/code-spans";
import { createLineFeed } from "@/markdown/reading/line-feed";
import { createLongTextReader } from "@/markdown/reading/long-texts";

/** Is told whether the piece is the end of the text. */
type Rewrite = (piece: string, isEnd: boolean) => string;

type Ending = { isEnd: boolean; isArriving: boolean };
const GOES_ON: Ending = { isEnd: false, isArriving: false };

const createParagraphRewriter = (rewrite: Rewrite) =>
  createLongTextReader<string, Ending>({
    isWhole: (piece) => findCodeSpans(piece, true).at(-1)?.end !== piece.length,
    read: (piece, { isLast }, { isEnd, isArriving }) => {
      let result = "";
      let position = 0;
      for (const { start, end } of findCodeSpans(piece, isLast && isArriving)) {
        result += rewrite(piece.slice(position, start), false) + piece.slice(start, end);
        position = end;
      }
      return [result + rewrite(piece.slice(position), isLast && isEnd)];
    },
  });

type ParagraphRewriter = ReturnType<typeof createParagraphRewriter>;

/** Lines that belong together, and the blocks that they stand in. */
type Progress = { reader: BlockReader; done: string; lines: string; isCode: boolean };

const rewriteLines = ({ lines, isCode }: Progress, rewrite: ParagraphRewriter, ending: Ending): string =>
  isCode ? lines : rewrite(lines, ending).join("");

function addLine(progress: Progress, written: string, rewrite: ParagraphRewriter): void {
  const { reader } = progress;
  const line = written.trimEnd();
  const leaf = reader.openLeaf;
  const isFenced = reader.isCode(line);
  reader.addLine(line);
  const isCode = isFenced || reader.openLeaf?.kind === "code";
  const goesOn = isCode ? progress.isCode : leaf !== null && leaf === reader.openLeaf && leaf.kind !== "table";
  if (!goesOn) Object.assign(progress, { done: progress.done + rewriteLines(progress, rewrite, GOES_ON), lines: "" });
  progress.isCode = isCode;
  progress.lines += written;
}

/**
 * Rewrites markdown, but leaves code as it is. The text may grow from time to time: what was rewritten of it is kept.
 */
export function createOutsideCodeRewriter(rewritePiece: Rewrite): (markdown: string, isArriving: boolean) => string {
  const rewrite = createParagraphRewriter(rewritePiece);
  const follow = createLineFeed<Progress>({
    create: () => ({
      reader: new BlockReader({ isOutline: true, hasFormulas: false }),
      done: "",
      lines: "",
      isCode: false,
    }),
    branch: (progress) => ({ ...progress, reader: progress.reader.branch() }),
    addLine: (progress, line) => addLine(progress, `${line}\n`, rewrite),
  });
  return (markdown, isArriving) => {
    const { end, rest } = follow(markdown);
    if (rest) addLine(end, rest, rewrite);
    return end.done + rewriteLines(end, rewrite, { isEnd: true, isArriving });
  };
}
