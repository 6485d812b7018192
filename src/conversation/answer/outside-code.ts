import { BlockReader } from "@/markdown/reading/block-reader";
import { createLineFeed } from "@/markdown/reading/line-feed";

type Rewrite = (text: string) => string;

/** Rewrites a paragraph around its inline code: a run of backticks is closed by the next one of the same length. */
function rewriteParagraph(text: string, rewrite: Rewrite): string {
  if (!text.includes("`")) return rewrite(text);
  const runs = [...text.matchAll(/`+/g)].map(({ 0: run, index }) => ({ start: index, length: run.length }));
  const nextOfLength = new Map<number, number>();
  const closedBy: (number | undefined)[] = [];
  for (let index = runs.length - 1; index >= 0; index--) {
    const { length } = runs[index]!;
    closedBy[index] = nextOfLength.get(length);
    nextOfLength.set(length, index);
  }
  let result = "";
  let position = 0;
  for (let index = 0; index < runs.length; index++) {
    const closing = closedBy[index];
    if (closing === undefined) continue;
    const { start } = runs[index]!;
    const end = runs[closing]!.start + runs[closing]!.length;
    result += rewrite(text.slice(position, start)) + text.slice(start, end);
    position = end;
    index = closing;
  }
  return result + rewrite(text.slice(position));
}

/** Lines that belong together, and the blocks that they stand in. */
type Progress = { reader: BlockReader; done: string; lines: string; isCode: boolean };

const finish = ({ done, lines, isCode }: Progress, rewrite: Rewrite) =>
  done + (isCode ? lines : rewriteParagraph(lines, rewrite));

function addLine(progress: Progress, written: string, rewrite: Rewrite): void {
  const { reader } = progress;
  const line = written.trimEnd();
  const leaf = reader.openLeaf;
  const isCode = reader.isCode(line);
  reader.addLine(line);
  const goesOn = isCode ? progress.isCode : leaf !== null && leaf === reader.openLeaf && leaf.kind !== "table";
  if (!goesOn) Object.assign(progress, { done: finish(progress, rewrite), lines: "" });
  progress.isCode = isCode;
  progress.lines += written;
}

/**
 * Rewrites markdown, but leaves code as it is. The text may grow from time to time: what was rewritten of it is kept.
 */
export function createOutsideCodeRewriter(rewrite: Rewrite): (markdown: string) => string {
  const follow = createLineFeed(
    (): Progress => ({
      reader: new BlockReader({ isOutline: true, hasFormulas: false }),
      done: "",
      lines: "",
      isCode: false,
    }),
    (progress, line) => addLine(progress, `${line}\n`, rewrite),
  );
  return (markdown) => {
    const { state, rest } = follow(markdown);
    const end = { ...state, reader: state.reader.branch() };
    if (rest) addLine(end, rest, rewrite);
    return finish(end, rewrite);
  };
}
