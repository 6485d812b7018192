/*
 * Splits code into coloured pieces, line by line. A reader chosen by the language's name gets a
 * line and the token that the line before left open, and returns the pieces with the token that is
 * open at its end. Handing that token on is what lets comments, long strings and tags span lines,
 * so lines must be read in order. highlight runs this loop and merges the pieces of all lines; a
 * caller can go on later from the token it returns. Readers are kept between calls and hold no
 * state of a text.
 */
import { matchAt } from "../parser/match-at";
import { findLanguage, isDiff, isMarkup, type Language, type StringSyntax } from "./languages";

export type CodeColor = "keyword" | "string" | "literal" | "function" | "type" | "tag" | "comment";

/** A piece of code; without a colour it is plain text. */
export type CodePiece = { text: string; color?: CodeColor };

/** A string, comment or tag that is still open at the end of a line, and the text that closes it. */
export type OpenToken = { close: string; color: CodeColor; isRaw?: boolean } | null;

/**
 * The pieces put together must give the line again, without loss. The returned token is passed to
 * the call for the next line.
 */
type LineReader = (line: string, open: OpenToken) => { pieces: CodePiece[]; open: OpenToken };

/**
 * Changes the last piece in place, so the list must own its pieces. An empty text adds nothing.
 */
function addPiece(pieces: CodePiece[], text: string, color?: CodeColor) {
  const last = pieces.at(-1);
  // White space needs no colour. Added to the piece before it, it needs no view of its own.
  if (last && (last.color === color || text.trim() === "")) last.text += text;
  else if (text) pieces.push({ text, color });
}

/** The position after the text that closes an open token, or -1 if the line doesn't close it. */
function findClose(line: string, from: number, { close, isRaw }: NonNullable<OpenToken>): number {
  for (let index = from; index < line.length; index++) {
    // Skips the escaped character too: in `a\"b"` the first quote doesn't close the string. A raw
    // token ends at the first closing text, whatever is before it.
    if (!isRaw && line[index] === "\\") index++;
    else if (line.startsWith(close, index)) return index + close.length;
  }
  return -1;
}

/**
 * The prefixed form has to come first: otherwise "0x1F" would end after "0x". Trailing letters
 * belong to the number, so "12.5e3px" is one piece.
 */
const NUMBER = /(?:0[xXbBoO][\da-fA-F_]+|\d[\d_]*(?:\.\d+)?(?:[eE][+-]?\d+)?)[a-zA-Z%]*/y;
/**
 * What may stand before a key: the beginning of the line, or one of these characters, as in "{a:
 * 1, b: 2}" or "- name: x". The value in "key: value" follows a colon and so isn't taken for a
 * key.
 */
const BEFORE_KEY = /(?:^|[{,;-])\s*$/;
const TAG = /<\/?[A-Za-z][\w.:-]*|\/?>/y;

/**
 * The first check that fits decides, so their order matters. In "promise.catch(" the dot rules out
 * the keyword and the bracket makes it a function, while "super(" stays a literal because
 * constants come before calls.
 */
function colorOfWord(word: string, line: string, start: number, language: Language): CodeColor | undefined {
  const name = language.ignoresCase ? word.toLowerCase() : word;
  const isMember = line[start - 1] === ".";
  if (!isMember && language.keywords.has(name)) return "keyword";
  if (language.constants.has(name)) return "literal";
  // Four characters are enough to see a bracket or separator after up to three spaces. The fixed
  // length keeps the cost of a word independent of the line's length.
  const rest = line.slice(start + word.length, start + word.length + 4).trimStart();
  const { keySeparator } = language;
  if (keySeparator && rest.startsWith(keySeparator) && BEFORE_KEY.test(line.slice(Math.max(0, start - 20), start))) {
    return "literal";
  }
  if (rest.startsWith("(")) return "function";
  // Must precede the check for types: "MAX_SIZE" is a constant, but a single capital such as "T"
  // doesn't match and can be a type.
  if (/^[A-Z][A-Z\d_]+$/.test(word)) return "literal";
  if (language.hasTypes && /^[A-Z]/.test(word)) return "type";
  return isMember && language.hasTypes ? "literal" : undefined;
}

function createCodeReader(language: Language): LineReader {
  // A hyphen, a closing bracket and a backslash have a meaning within a character class, so they
  // are escaped.
  const extra = language.wordCharacters?.replace(/[-\]\\]/g, "\\$&") ?? "";
  // The hyphen is taken out of the first class: a word may contain one but not begin with it.
  // "--all" gives two plain hyphens and the word "all".
  const word = new RegExp(`[\\p{L}_${extra.replace("\\-", "")}][\\p{L}\\p{N}_${extra}]*`, "uy");
  const stringAt = (line: string, index: number): StringSyntax | undefined =>
    language.strings.find((quote) => line.startsWith(quote.open, index));

  return (line, open) => {
    const pieces: CodePiece[] = [];
    let index = 0;
    // Takes the text from `index` up to `end` and moves on to there, so no character is skipped or
    // read twice.
    const add = (end: number, color?: CodeColor) => {
      addPiece(pieces, line.slice(index, end), color);
      index = end;
    };
    // What the line before left open comes first. Without its closing text the whole line belongs
    // to it, and the same token goes on to the next line.
    if (open) {
      const end = findClose(line, 0, open);
      add(end < 0 ? line.length : end, open.color);
      if (end < 0) return { pieces, open };
    }
    // Each branch has to move `index` forward, or the loop wouldn't end.
    while (index < line.length) {
      const character = line[index]!;
      const { blockComment } = language;
      const found = character === " " ? undefined : matchAt(word, line, index)?.[0];
      if (character === " ") add(index + 1);
      else if (found) add(index + found.length, colorOfWord(found, line, index, language));
      else if (language.lineComments.some((mark) => line.startsWith(mark, index))) {
        add(line.length, "comment");
      } else if (blockComment && line.startsWith(blockComment.open, index)) {
        const end = findClose(line, index + blockComment.open.length, {
          ...blockComment,
          color: "comment",
          isRaw: true,
        });
        if (end < 0) {
          add(line.length, "comment");
          return { pieces, open: { close: blockComment.close, color: "comment", isRaw: true } };
        }
        add(end, "comment");
      } else if (stringAt(line, index)) {
        const quote = stringAt(line, index)!;
        const string = { close: quote.close, color: "string" as const, isRaw: quote.isRaw };
        const end = findClose(line, index + quote.open.length, string);
        // In JSON, `"a": "b"` has a key and a value that are both strings. The colon after the
        // first one tells them apart.
        const isKey = language.keySeparator === ":" && end > 0 && /^\s*:/.test(line.slice(end, end + 4));
        add(end < 0 ? line.length : end, isKey ? "literal" : "string");
        // Other strings end with their line, so a stray apostrophe colours the rest of one line
        // and not all that follows.
        if (end < 0 && quote.isLong) return { pieces, open: string };
      } else if (/\d/.test(character)) {
        add(index + (matchAt(NUMBER, line, index)?.[0].length ?? 1), "literal");
      } else if (
        language.hasTags &&
        character === "<" &&
        !/[\w)]/.test(line[index - 1] ?? "") &&
        matchAt(TAG, line, index)
      ) {
        // In "Map<string" a letter precedes the "<", so it isn't read as a tag. Of "<View
        // style={s}>" this takes "<View"; the attributes are read as code.
        add(index + matchAt(TAG, line, index)![0].length, "tag");
      } else add(index + 1);
    }
    return { pieces, open: null };
  };
}

/**
 * The alternatives go from special to general, and the last one takes any single character, so the
 * matches follow each other without gaps.
 */
const MARKUP = /<!--|<\/?[A-Za-z!?][\w.:-]*|\/?>|"[^"]*"?|'[^']*'?|[\w@:.-]+(?=\s*=)|[^<>"'\s=]+|\s+|[\s\S]/g;

/** A tag may span several lines, so it is returned as an open token until its ">". */
const readMarkup: LineReader = (line, open) => {
  const pieces: CodePiece[] = [];
  let isInTag = open?.close === ">";
  let start = 0;
  if (open?.close === "-->") {
    const end = findClose(line, 0, open);
    addPiece(pieces, line.slice(0, end < 0 ? undefined : end), "comment");
    if (end < 0) return { pieces, open };
    start = end;
  }
  // The expression is shared and remembers its position. A return from within the loop leaves that
  // position set, so each line must set its own start.
  MARKUP.lastIndex = start;
  for (let match = MARKUP.exec(line); match; match = MARKUP.exec(line)) {
    const [text] = match;
    if (text === "<!--") {
      const end = line.indexOf("-->", match.index);
      addPiece(pieces, line.slice(match.index, end < 0 ? undefined : end + 3), "comment");
      if (end < 0) return { pieces, open: { close: "-->", color: "comment", isRaw: true } };
      // Continues behind the comment, so that tags within it aren't coloured as tags.
      MARKUP.lastIndex = end + 3;
    } else if (text.startsWith("<") && text.length > 1) {
      addPiece(pieces, text, "tag");
      isInTag = true;
    } else if (isInTag && /^\/?>$/.test(text)) {
      addPiece(pieces, text, "tag");
      isInTag = false;
    } else if (isInTag)
      addPiece(pieces, text, /^["']/.test(text) ? "string" : /^[\w@:]/.test(text) ? "literal" : undefined);
    else addPiece(pieces, text);
  }
  return { pieces, open: isInTag ? { close: ">", color: "tag" } : null };
};

/**
 * Only the first character of a line counts, so the file names after "+++" and "---" get these
 * colours too.
 */
const DIFF_COLORS: Record<string, CodeColor> = { "+": "string", "-": "tag", "@": "comment" };

const readDiff: LineReader = (line) => ({ pieces: [{ text: line, color: DIFF_COLORS[line[0] ?? ""] }], open: null });

const readPlain: LineReader = (line) => ({ pieces: [{ text: line }], open: null });

/** Minified code has longer lines. A phone would take seconds to colour them. */
const LONGEST_COLORED_LINE = 2000;

/**
 * Searches a long line just for the end of the open token, and colours nothing in it.
 */
const readLongLine: LineReader = (line, open) => ({
  pieces: [{ text: line }],
  open: open && !line.includes(open.close) ? open : null,
});

/**
 * Building a code reader compiles an expression, so it is done once for each name as it is
 * written.
 */
const readers = new Map<string, LineReader>();

function readerFor(name: string): LineReader {
  const known = readers.get(name);
  if (known) return known;
  const language = findLanguage(name);
  // Markup and diffs have no entry among the languages, so they are asked for first. An unknown or
  // empty name ends at readPlain, which also drops an open token.
  const reader = isMarkup(name)
    ? readMarkup
    : isDiff(name)
      ? readDiff
      : language
        ? createCodeReader(language)
        : readPlain;
  readers.set(name, reader);
  return reader;
}

export type Highlighted = { pieces: CodePiece[]; open: OpenToken };

/** Colours some lines of code. `open` is the token that the lines before them left open. */
export function highlight(lines: readonly string[], languageName: string, open: OpenToken = null): Highlighted {
  const read = readerFor(languageName);
  const pieces: CodePiece[] = [];
  let end = open;
  lines.forEach((line, index) => {
    const result = (line.length > LONGEST_COLORED_LINE ? readLongLine : read)(line, end);
    end = result.open;
    for (const piece of result.pieces) addPiece(pieces, piece.text, piece.color);
    // The last line gets no break, so the pieces add up to the lines joined by "\n".
    if (index < lines.length - 1) addPiece(pieces, "\n");
  });
  return { pieces, open: end };
}
