import { useEffect, useState } from "react";

import { parseDelimited } from "@/api/attachments";
import { describeError, UserFacingError } from "@/api/errors";
import { t } from "@/i18n";
import { splitMarkdown } from "@/markdown/split-markdown";
import { sendRequest } from "@/platform/device/send-request";

import { decodeText } from "./decode-text";

/** Files have up to 50 MB, more than anybody reads on a phone. */
export const MAX_CHARACTERS = 200_000;
const MAX_BYTES_PER_CHARACTER = 3;
const PIECE_LENGTH = 2000;
const MAX_ROWS = 200;
const MAX_COLUMNS = 100;

export type ShownText = {
  text: string;
  /** There is more in the file. */
  isCut: boolean;
};

/** Downloads the beginning of a file. */
export async function readFileText(url: string, signal?: AbortSignal): Promise<ShownText> {
  const response = await sendRequest(url, { signal });
  if (!response.ok) {
    throw new UserFacingError(t("attachments.preview.fileLoadFailed", { status: response.status }));
  }
  const reader = response.body?.getReader();
  const bytes = new Uint8Array(MAX_CHARACTERS * MAX_BYTES_PER_CHARACTER);
  let length = 0;
  let isCut = false;
  while (!isCut) {
    const { done, value } = (await reader?.read()) ?? { done: true };
    if (done || !value) break;
    isCut = length + value.length > bytes.length;
    bytes.set(value.subarray(0, bytes.length - length), length);
    length = Math.min(length + value.length, bytes.length);
  }
  if (isCut) reader?.cancel().catch(() => {});
  const text = decodeText(bytes.subarray(0, length), isCut);
  return { text: text.slice(0, MAX_CHARACTERS), isCut: isCut || text.length > MAX_CHARACTERS };
}

export type FileText = ({ kind: "shown" } & ShownText) | { kind: "loading" } | { kind: "failed"; message: string };

/** The text of the file at this address, read again when the address changes. */
export function useFileText(url: string | undefined): FileText {
  const [state, setState] = useState<FileText>({ kind: "loading" });
  useEffect(() => {
    if (!url) return;
    const reading = new AbortController();
    readFileText(url, reading.signal).then(
      (shown) => !reading.signal.aborted && setState({ kind: "shown", ...shown }),
      (failure) => !reading.signal.aborted && setState({ kind: "failed", message: describeError(failure) }),
    );
    return () => reading.abort();
  }, [url]);
  const isEmpty = !url || (state.kind === "shown" && state.text.trim() === "");
  return isEmpty ? { kind: "failed", message: t("attachments.preview.nothingToPreview") } : state;
}

/** Lines like "[1]: https://…", which name the targets of links elsewhere in a text. */
const LINK_TARGETS = /^ {0,3}\[(?!\^)[^\]\n]+\]:[ \t]*\S.*$/gm;

/** Ends a text with "…" if there is more in the file. */
const withEllipsis = ({ text, isCut }: ShownText): string => (isCut ? `${text}\n\n…` : text);

/** Markdown in pieces that are rendered like the whole: each gets all link targets. */
export function cutMarkdownText(file: ShownText): string[] {
  const pieces = splitMarkdown(withEllipsis(file), PIECE_LENGTH);
  const targets = pieces.length > 1 ? file.text.match(LINK_TARGETS)?.join("\n") : undefined;
  return targets ? pieces.map((piece) => `${piece}\n\n${targets}`) : pieces;
}

const PIECE = new RegExp(`[^]{1,${PIECE_LENGTH}}(?:\\n|$)|[^]{1,${PIECE_LENGTH}}`, "gu");

/** Pieces that end with a line, unless a line is longer than a piece. */
export const cutPlainText = (file: ShownText): string[] =>
  withEllipsis(file)
    .match(PIECE)
    ?.map((piece) => piece.replace(/\n$/, "")) ?? [];

/** The first rows of a table, without a last row that is cut off. */
export function tableRows({ text, isCut }: ShownText): string[][] {
  const rows = parseDelimited(text, MAX_ROWS);
  const whole = isCut && rows.length > 1 && rows.length < MAX_ROWS ? rows.slice(0, -1) : rows;
  return whole.map((row) => row.slice(0, MAX_COLUMNS));
}
