/*
 * Sets up marked with extra syntax for formulas, highlights and footnotes, and gives the rest of
 * the reader its tokens. In each extension, start tells marked where the syntax may begin, so that
 * plain text stops there, and tokenizer then matches at the very start of what is left. A
 * tokenizer that returns nothing leaves the text to the other rules. readTokens reads a whole
 * text, readInlineTokens a piece without block structure.
 */
import { Marked, type Token, type TokenizerExtension, type Tokens } from "marked";

/** Beyond the usual tokens: formulas, marked text and footnotes. */
export type ExtraToken =
  | { type: "math"; raw: string; text: string }
  | { type: "mathBlock"; raw: string; text: string }
  | { type: "highlight"; raw: string; tokens: Token[] }
  | { type: "footnoteMark"; raw: string; text: string }
  | { type: "footnote"; raw: string; text: string; tokens: Token[] };

const indexOf = (source: string, mark: string) => {
  const index = source.indexOf(mark);
  return index < 0 ? undefined : index;
};

const mathBlock: TokenizerExtension = {
  name: "mathBlock",
  level: "block",
  // The index is that of the line break, so a formula can end the paragraph above it without an
  // empty line between.
  start: (source) => /\n {0,3}(?:\$\$|\\\[)/.exec(source)?.index,
  tokenizer(source) {
    // Only blanks may follow the closing signs. "$$a$$ b" is therefore no block and is left to the
    // inline rule.
    const match = /^ {0,3}(?:\$\$([^$]+)\$\$|\\\[([\s\S]+?)\\\])[ \t]*(?:\n|$)/.exec(source);
    if (match) return { type: "mathBlock", raw: match[0], text: (match[1] ?? match[2] ?? "").trim() };
  },
};

/**
 * In "$5-$10" the last pattern could close at the second dollar sign, but the digit behind it
 * rules that out.
 */
const MATH = [
  /^\$\$([^$\n]+)\$\$/,
  /^\\\(((?:[^\\\n]|\\(?!\)))+)\\\)/,
  // A price is no formula: "$5 and $10".
  /^\$(?![\s$])((?:[^$\\\n]|\\.)*[^\s$\\])\$(?!\d)/,
];

const math: TokenizerExtension = {
  name: "math",
  level: "inline",
  start: (source) => /\$|\\\(/.exec(source)?.index,
  tokenizer(source) {
    for (const pattern of MATH) {
      const match = pattern.exec(source);
      if (match) return { type: "math", raw: match[0], text: match[1]?.trim() };
    }
  },
};

/**
 * Bold text whose inner edge is a punctuation mark and whose outer neighbour is a letter counts as none by the
 * standard's rules. Languages that are written without blanks need it all the time.
 */
const boldBesideLetters: TokenizerExtension = {
  name: "boldBesideLetters",
  level: "inline",
  start: (source) => indexOf(source, "**"),
  tokenizer(source) {
    // Matches "**a.**b", which ends in a full stop before a letter. Bold text that ends in a
    // letter is left to marked's own rule.
    const match = /^\*\*(?![\s*])([^*\n]*[^*\s\p{L}\p{N}])\*\*(?=[\p{L}\p{N}])/u.exec(source);
    if (match) {
      const text = match[1] ?? "";
      // The type is marked's own, so this token is read like any other bold text.
      return { type: "strong", raw: match[0], text, tokens: this.lexer.inlineTokens(text) };
    }
  },
};

const highlight: TokenizerExtension = {
  name: "highlight",
  level: "inline",
  start: (source) => indexOf(source, "=="),
  tokenizer(source) {
    // Blanks inside the signs rule a match out, so the comparison "a == b" stays text.
    const match = /^==(?![\s=])([^=\n]*[^=\s])==(?!=)/.exec(source);
    if (match) return { type: "highlight", raw: match[0], tokens: this.lexer.inlineTokens(match[1] ?? "") };
  },
};

const footnoteMark: TokenizerExtension = {
  name: "footnoteMark",
  level: "inline",
  start: (source) => indexOf(source, "[^"),
  tokenizer(source) {
    const match = /^\[\^([^\]\s]{1,20})\]/.exec(source);
    if (match) return { type: "footnoteMark", raw: match[0], text: match[1] };
  },
};

const footnote: TokenizerExtension = {
  name: "footnote",
  level: "block",
  start: (source) => indexOf(source, "\n[^"),
  tokenizer(source) {
    // Extensions run before marked's own rules, which could take "[^1]: Note" for the definition
    // of a link. The note ends with its line.
    const match = /^\[\^([^\]\s]{1,20})\]:[ \t]*([^\n]*)(?:\n|$)/.exec(source);
    if (match) {
      return { type: "footnote", raw: match[0], text: match[1], tokens: this.lexer.inlineTokens(match[2] ?? "") };
    }
  },
};

const reader = new Marked({
  gfm: true,
  extensions: [mathBlock, math, boldBesideLetters, highlight, footnoteMark, footnote],
  tokenizer: {
    // One tilde stands in ranges such as "20~25" and strikes nothing out.
    del: (source) => (source.startsWith("~~") ? false : undefined),
  },
});

export const readTokens = (markdown: string): Token[] => reader.lexer(markdown);

/**
 * Needs the reader's defaults, or the extensions would be missing. The lexer is new and knows no
 * link definitions from the text around the piece.
 */
export const readInlineTokens = (markdown: string): Token[] => new reader.Lexer(reader.defaults).inlineTokens(markdown);

/**
 * Has to list each type of ExtraToken: one left out would reach the default cases and show as raw
 * source.
 */
const EXTRA_TYPES: ReadonlySet<string> = new Set(["math", "mathBlock", "highlight", "footnoteMark", "footnote"]);

export const isExtraToken = (token: Token): token is ExtraToken & Tokens.Generic => EXTRA_TYPES.has(token.type);
