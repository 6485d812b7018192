/*
 * Turns HTML character references in a text into the characters they stand for, in a single pass,
 * so "&amp;lt;" becomes "&lt;" and not "<". Numeric references are computed, and names are looked
 * up in two tables, of which a tag's attributes use just the smaller. Whatever can't be resolved
 * is returned unchanged.
 */
import { ownValue } from "@/utils/own-value";

import { withoutOverrides } from "./characters";

/**
 * The characters with a meaning in HTML. In a tag's attributes only these names are decoded, in upper or lower case.
 */
const HTML_CHARACTERS: Record<string, string> = { amp: "&", apos: "'", gt: ">", lt: "<", quot: '"' };

/**
 * Case matters here, unlike above: "Auml" and "auml" are different letters.
 */
const NAMED: Record<string, string> = {
  Auml: "Ä",
  Ouml: "Ö",
  Uuml: "Ü",
  aacute: "á",
  agrave: "à",
  auml: "ä",
  bull: "•",
  ccedil: "ç",
  cent: "¢",
  copy: "©",
  darr: "↓",
  deg: "°",
  divide: "÷",
  eacute: "é",
  egrave: "è",
  emsp: "\u2003",
  ensp: "\u2002",
  euro: "€",
  frac12: "½",
  frac14: "¼",
  frac34: "¾",
  ge: "≥",
  hellip: "…",
  infin: "∞",
  laquo: "«",
  larr: "←",
  ldquo: "“",
  le: "≤",
  lsquo: "‘",
  mdash: "—",
  micro: "µ",
  middot: "·",
  minus: "−",
  nbsp: "\u00a0",
  ndash: "–",
  ne: "≠",
  ntilde: "ñ",
  ouml: "ö",
  para: "¶",
  pi: "π",
  plusmn: "±",
  pound: "£",
  raquo: "»",
  rarr: "→",
  rdquo: "”",
  reg: "®",
  rsquo: "’",
  sect: "§",
  shy: "\u00ad",
  szlig: "ß",
  thinsp: "\u2009",
  times: "×",
  trade: "™",
  uarr: "↑",
  uuml: "ü",
  zwj: "\u200d",
  zwnj: "\u200c",
};

const REFERENCE = /&(?:#(\d{1,7})|#[xX]([0-9a-fA-F]{1,6})|([a-zA-Z]{2,8}\d{0,2}));/g;

/**
 * Sticky, so it matches only at its `lastIndex`, which must be set before each use.
 */
export const REFERENCE_HERE = new RegExp(REFERENCE.source, "y");

const LAST_CODE = 0x10ffff;

/** Replaces references such as "&amp;" and "&#8594;" by their characters. Unknown ones stay as they are. */
export function decodeEntities(text: string, { isInTag = false } = {}): string {
  if (!text.includes("&")) return text;
  return text.replace(REFERENCE, (whole, decimal?: string, hex?: string, name?: string) => {
    if (name)
      return ownValue(HTML_CHARACTERS, name.toLowerCase()) ?? (isInTag ? whole : (ownValue(NAMED, name) ?? whole));
    const code = decimal ? Number(decimal) : parseInt(hex!, 16);
    // `String.fromCodePoint` throws above this limit, which seven decimal digits can exceed.
    if (code > LAST_CODE) return whole;
    // An override written as "&#8238;" decodes to nothing, so a reference can't bring it back.
    return code > 0 ? withoutOverrides(String.fromCodePoint(code)) : "\ufffd";
  });
}
