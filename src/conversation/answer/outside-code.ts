const FENCE = /^ {0,3}(`{3,}|~{3,})(.*)$/;

/** Cuts text into pieces that are code and pieces that are not, by the lines of its fences. */
function splitFences(text: string): { text: string; isCode: boolean }[] {
  const pieces: { text: string; isCode: boolean }[] = [];
  let fence: string | null = null;
  let start = 0;
  let position = 0;
  const cutAt = (end: number, isCode: boolean) => {
    if (end > start) pieces.push({ text: text.slice(start, end), isCode });
    start = end;
  };
  for (const line of text.split("\n")) {
    const end = Math.min(position + line.length + 1, text.length);
    const [, run, rest = ""] = FENCE.exec(line) ?? [];
    if (run && fence === null) {
      cutAt(position, false);
      fence = run;
    } else if (run && fence && run[0] === fence[0] && run.length >= fence.length && rest.trim() === "") {
      cutAt(end, true);
      fence = null;
    }
    position = end;
  }
  cutAt(text.length, fence !== null);
  return pieces;
}

/** Rewrites a paragraph around its inline code: a run of backticks is closed by the next one of the same length. */
function rewriteParagraph(text: string, rewrite: (text: string) => string): string {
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

/** Rewrites markdown, but leaves code as it is. */
export function rewriteOutsideCode(markdown: string, rewrite: (text: string) => string): string {
  return splitFences(markdown)
    .map(({ text, isCode }) => {
      if (isCode) return text;
      if (!text.includes("`")) return rewrite(text);
      return text
        .split(/(\n[ \t]*\n)/)
        .map((paragraph) => rewriteParagraph(paragraph, rewrite))
        .join("");
    })
    .join("");
}
