/**
 * Replaces HTML character references in a text with the characters they stand for. REFERENCE finds
 * decimal, hexadecimal and named ones: numbers go through characterOf, names through this table,
 * whose keys are case-sensitive.
 */
const NAMED: Record<string, string> = {
  Auml: "Ä",
  Ouml: "Ö",
  Uuml: "Ü",
  aacute: "á",
  agrave: "à",
  amp: "&",
  apos: "'",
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
  gt: ">",
  hellip: "…",
  infin: "∞",
  laquo: "«",
  larr: "←",
  ldquo: "“",
  le: "≤",
  lsquo: "‘",
  lt: "<",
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
  quot: '"',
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
 * Seven decimal or six hex digits can exceed the last code point, where String.fromCodePoint would
 * throw. Zero and such numbers give U+FFFD instead.
 */
function characterOf(code: number): string {
  return code > 0 && code <= 0x10ffff ? String.fromCodePoint(code) : "\ufffd";
}

/** Puts characters in the place of references such as "&amp;" and "&#8594;". */
export function decodeEntities(text: string): string {
  if (!text.includes("&")) return text;
  // The result is not searched again, so "&amp;lt;" ends as "&lt;".
  return text.replace(REFERENCE, (whole, decimal?: string, hex?: string, name?: string) => {
    if (decimal) return characterOf(Number(decimal));
    if (hex) return characterOf(parseInt(hex, 16));
    // "&foo;" has no entry and stays as written.
    return NAMED[name ?? ""] ?? whole;
  });
}
