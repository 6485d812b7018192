/** The opening line of fenced code: its backticks or tildes, their indentation, and the language. */
export type Fence = { run: string; indent: number; language: string };

const FENCE = /^ {0,3}(`{3,}|~{3,})(.*)$/;

/** Reads the opening line of fenced code. With more backticks behind it, it is inline code. */
export function openFence(line: string): Fence | null {
  const [, run, rest = ""] = FENCE.exec(line) ?? [];
  if (!run || (run[0] === "`" && rest.includes("`"))) return null;
  return { run, indent: line.indexOf(run[0]!), language: rest.trim().split(/[\s{,]/)[0] ?? "" };
}

export function closesFence({ run: opened }: Fence, line: string): boolean {
  const [, run, rest = ""] = FENCE.exec(line) ?? [];
  return run !== undefined && run[0] === opened[0] && run.length >= opened.length && rest.trim() === "";
}
