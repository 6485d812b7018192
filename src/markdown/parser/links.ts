import { safeLink } from "@/platform/links/safe-link";

import { isCitation } from "../citations";
import { decodeEntities } from "./entities";
import { matchAt } from "./match-at";

const unescape = (text: string) => decodeEntities(text.replace(/\\([!-/:-@[-`{-~])/g, "$1"));

const MOST_PARENTHESES = 32;
const TITLE = /"(?:[^"\\]|\\[\s\S])*"|'(?:[^'\\]|\\[\s\S])*'|\((?:[^()\\]|\\[\s\S])*\)/y;
const SPACES = /\s*/y;

/** The position after the pattern, or the same position if it doesn't match there. */
const skip = (pattern: RegExp, text: string, from: number): number =>
  from + (matchAt(pattern, text, from)?.[0].length ?? 0);

/** An address ends at a space, or at a closing parenthesis that it doesn't open itself. */
function endOfAddress(text: string, start: number): number {
  let depth = 0;
  for (let index = start; index < text.length; index++) {
    const character = text[index]!;
    if (character <= " ") return index;
    if (character === "\\") index++;
    else if (character === "(" && ++depth > MOST_PARENTHESES) return -1;
    else if (character === ")" && --depth < 0) return index;
  }
  return text.length;
}

export type Target = { url: string; end: number };

/** Reads the target after a link's text: (address "title"). */
export function readTarget(text: string, start: number): Target | undefined {
  if (text[start] !== "(") return undefined;
  const from = skip(SPACES, text, start + 1);
  const isEnclosed = text[from] === "<";
  const end = isEnclosed ? skip(/<(?:[^<>\n\\]|\\.)*>/y, text, from) : endOfAddress(text, from);
  if (end < 0 || (isEnclosed && end === from)) return undefined;
  const afterSpaces = skip(SPACES, text, end);
  const close = skip(SPACES, text, afterSpaces > end ? skip(TITLE, text, afterSpaces) : end);
  const address = isEnclosed ? text.slice(from + 1, end - 1) : text.slice(from, end);
  return text[close] === ")" ? { url: unescape(address), end: close + 1 } : undefined;
}

/** Whether the end of a streaming text may be the beginning of a target. */
export function isPartialTarget(text: string, start: number): boolean {
  if (start === text.length) return true;
  if (text[start] !== "(") return false;
  const end = endOfAddress(text, skip(SPACES, text, start + 1));
  return end === text.length || (end > 0 && /^\s+(?:["'(][^\n)]*)?$/.test(text.slice(end, end + 2000)));
}

/** Whether a press on a link would do anything. Without an address it is still streaming. */
export const canBeOpened = (url: string): boolean => url === "" || isCitation(url) || safeLink(url) !== null;

export type LinkTargets = ReadonlyMap<string, string>;

export const labelOf = (text: string): string => text.trim().replace(/\s+/g, " ").toLowerCase();

const DEFINITION =
  /^ {0,3}\[(?!\^)((?:[^[\]\\]|\\.){1,999})\]:[ \t]*(?:<([^<>]*)>|(\S+))(?:[ \t]+(?:"[^"]*"|'[^']*'|\([^()]*\)))?$/;

/** An address, a path, or the name of a host or file. "[Alice]: Hello!" defines no link. */
const REAL_ADDRESS =
  /^(?:[a-z][a-z\d+.-]*:\/\/|https?:?$|mailto:|tel:|\.{0,2}\/\w|[\w-]+(?:[./][\w-]+)*\.[a-z]{2,}(?:[/?#]|$))/i;

/** Reads a line such as "[1]: https://…", which names the target of links elsewhere in the text. */
export function readDefinition(line: string): { label: string; url: string } | undefined {
  const [whole, label = "", enclosed, bare = ""] = DEFINITION.exec(line.trimEnd()) ?? [];
  if (!whole || !label.trim() || (enclosed === undefined && !REAL_ADDRESS.test(bare))) return undefined;
  return { label: labelOf(label), url: unescape(enclosed ?? bare) };
}

/** Chinese, Japanese and Korean letters belong to an address only in its path. Elsewhere the sentence goes on there. */
const ADDRESS =
  /(?:https?:\/\/|www\.)[^\s<>"'`|\\^{}\u1100-\u11ff\u2000-\u206f\u2e80-\ud7ff\uf900-\ufaff\ufe30-\ufe4f\uff00-\uffef/?#]+(?:[/?#](?:[^\s<>"`|\\^{}\u1100-\u11ff\u2018-\u201f\u2026\u2e80-\ud7ff\uf900-\ufaff\ufe30-\ufe4f\uff00-\uffef]|(?<=[^/][/=_(-]|[\u3040-\u30ff\u3400-\u9fff\uac00-\ud7af])[\u3040-\u30ff\u3400-\u9fff\uac00-\ud7af])*)?/y;
const ENDING = /[?!.,:;*_~'"]/;

/** Removes the punctuation that belongs to the sentence around an address. */
function trimAddress(address: string): string {
  let end = address.length;
  let surplus = 0;
  for (const character of address) surplus += character === ")" ? 1 : character === "(" ? -1 : 0;
  while (end > 0) {
    const last = address[end - 1]!;
    if (last === ")" && surplus > 0) surplus--;
    else if (!ENDING.test(last)) break;
    end--;
  }
  return address.slice(0, end);
}

/** A closing bracket that an address doesn't open belongs to the text around it, as in "[https://a.b](https://a.b)". */
const UP_TO_BRACKET = /^[^[\]]*(?:\[[^[\]]*\][^[\]]*)*/;

/** Reads an address without any markup around it. */
export function readBareAddress(text: string, start: number): { address: string; url: string } | undefined {
  if (/[a-zA-Z0-9]/.test(text[start - 1] ?? "")) return undefined;
  const found = matchAt(ADDRESS, text, start);
  const address = found ? trimAddress(UP_TO_BRACKET.exec(found[0])![0]) : "";
  const host = address.replace(/^https?:\/\//, "");
  const isWeb = address !== host;
  if (host === "" || (!isWeb && !/^www\.[^./]+\.[^.]/.test(host))) return undefined;
  return { address, url: isWeb ? address : `http://${address}` };
}

const MAIL_NAME = /[a-zA-Z0-9][\w.+-]{0,63}$/;
const MAIL_HOST = /@[a-zA-Z0-9](?:[\w-]*[a-zA-Z0-9])?(?:\.[a-zA-Z0-9](?:[\w-]*[a-zA-Z0-9])?)+/y;

/** Reads the mail address around an "@". */
export function readMail(text: string, at: number): { name: string; host: string } | undefined {
  const name = MAIL_NAME.exec(text.slice(Math.max(0, at - 64), at))?.[0];
  if (!name) return undefined;
  const host = matchAt(MAIL_HOST, text, at)?.[0];
  return host ? { name, host } : undefined;
}

const DEFINITION_LINE = new RegExp(`^ {0,3}\\[(?!\\^)[^\\]\\n]+\\]:[ \\t]*(?:<|${REAL_ADDRESS.source.slice(1)})`, "im");

/** Whether a text has link definitions. Then it can't be split: the links may be in another part. */
export const hasLinkTargets = (markdown: string): boolean => markdown.includes("]:") && DEFINITION_LINE.test(markdown);
