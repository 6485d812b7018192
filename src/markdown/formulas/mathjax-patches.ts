import { RANGES } from "mathjax-full/js/core/MmlTree/OperatorDictionary.js";
import { MapHandler } from "mathjax-full/js/input/tex/MapHandler.js";
import { COLORS } from "mathjax-full/js/input/tex/color/ColorConstants.js";
import { Symbol as TexSymbol } from "mathjax-full/js/input/tex/Symbol.js";
import type { MacroMap } from "mathjax-full/js/input/tex/SymbolMap.js";
import { TextBaseConfiguration } from "mathjax-full/js/input/tex/textmacros/TextMacrosConfiguration.js";
import type { TextParser } from "mathjax-full/js/input/tex/textmacros/TextParser.js";
import { SVGmtext } from "mathjax-full/js/output/svg/Wrappers/mtext.js";
import { unicodeChars } from "mathjax-full/js/util/string.js";

// MathJax throws at a character between its ranges, such as "€", so each range reaches up to the next.
RANGES.forEach((range, index) => {
  range[1] = (RANGES[index + 1]?.[0] ?? Infinity) - 1;
});

// The pure colours can't be read in one of the colour schemes, as blue on black. These can be in both. Black is the
// colour of the text, white that of the ground.
const READABLE = {
  black: "currentColor",
  blue: "#2b70fa",
  brown: "#a76b3f",
  cyan: "#00849e",
  gray: "#797979",
  green: "#108c39",
  magenta: "#da18b9",
  orange: "#c35b00",
  pink: "#e61f72",
  purple: "#9e50ec",
  red: "#ed1e1e",
  teal: "#0f8686",
  violet: "#9e50ec",
  white: "none",
  yellow: "#937600",
};
Object.entries(READABLE).forEach(([name, color]) => COLORS.set(name, color));

// Answers contain "\text{max_value}" and "50%". In TeX, the first is an error and the second begins a comment.
const textCharacters = MapHandler.getMap("text-special") as MacroMap;
["%", "^", "_", "&", "#"].forEach((character) => textCharacters.remove(character));
(MapHandler.getMap("special") as MacroMap).remove("%");

// MathJax refuses commands for characters within text, such as "\text{k\Omega}", so they are read as formulas there.
const { fallback } = TextBaseConfiguration;
const readTextCommand = fallback.macro!;
fallback.macro = (parser, name) => {
  const symbol: unknown = (parser as TextParser).texParser.lookup("macro", name);
  if (!(symbol instanceof TexSymbol)) return readTextCommand(parser, name);
  parser.string = `$\\${symbol.symbol}$${parser.string.slice(parser.i)}`;
  parser.i = 0;
};

type TextWrapper = {
  variant: string;
  node: { childNodes: { getText?: () => string }[] };
  getVariant: () => void;
  getVariantChar: (variant: string, character: number) => [unknown, unknown, unknown, { unknown?: boolean }];
  explicitVariant: (family: string, weight: string, style: string) => string;
};

// MathJax's font has no "ö", no Cyrillic and no Arabic letters, and MathJax would set each of them apart. So a text with
// such letters is drawn as a whole, in a font of the system.
const textWrapper = SVGmtext.prototype as unknown as TextWrapper;
const { getVariant } = textWrapper;
textWrapper.getVariant = function () {
  getVariant.call(this);
  const characters = this.node.childNodes.flatMap((child) => unicodeChars(child.getText?.() ?? ""));
  if (characters.some((character) => this.getVariantChar(this.variant, character)[3].unknown)) {
    const { variant } = this;
    const weight = variant.includes("bold") ? "bold" : "";
    const style = variant.includes("italic") ? "italic" : "";
    this.variant = this.explicitVariant("serif", weight, style);
  }
};
