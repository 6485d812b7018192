/*
 * Turns TeX into plain text by splitting it into tokens and reading them by recursive descent. The
 * methods of the reader share one position: each takes the tokens it needs and returns their text,
 * so the order of the calls is the order of the source. What has no plain form throws, and
 * formulaToText then returns the whole source instead of half a translation.
 */
import { inlineEquationNumbers, LONGEST_FORMULA } from "./equation-numbers";
import { ACCENTS, BLACKBOARD, toSubscript, toSuperscript, SYMBOLS } from "./formula-symbols";

const MOST_NESTING = 40;
/**
 * The order of the alternatives counts: a command with its name comes before a backslash with one
 * character. "\frac12" gives "\frac", "1" and "2", which reads as "1/2".
 */
const TOKEN = /\\[a-zA-Z]+\*?|\\[\s\S]|\s+|[\s\S]/gu;

const SPACES = new Set([",", ";", ":", " ", ">", "quad", "qquad", "enspace", "thinspace", "!"]);
/** They only change the size of the bracket after them. */
const SIZES = new Set(["left", "right", "middle", "big", "Big", "bigg", "Bigg", "bigl", "bigr", "Bigl", "Bigr"]);
const STYLES = new Set(["displaystyle", "textstyle", "limits", "nolimits", "boldsymbol", "bm"]);
const FRACTIONS = new Set(["frac", "dfrac", "tfrac", "cfrac"]);

/** Environments that put formulas below each other, which plain text can do too. */
const MULTILINE = /^(?:align|gather|equation|split|multline)/;
const FUNCTION =
  /^(?:arc)?(?:sin|cos|tan|cot|sec|csc|sinh|cosh|tanh|exp|log|ln|lg|lim|max|min|sup|inf|det|dim|gcd|ker|arg|deg|mod|Pr)$/;

/**
 * Decides whether brackets are needed: "2a" and "x²" stay as they are, "b + c" becomes "(b + c)".
 * Empty text counts as simple, so an unfinished "\frac{1}{" gives "1/".
 */
const isSimple = (text: string) => /^[\p{L}\p{N}.√]*$/u.test(text);
const enclosed = (text: string) => (isSimple(text) ? text : `(${text})`);

class FormulaReader {
  private readonly tokens: string[];
  private position = 0;
  private nesting = 0;

  constructor(source: string) {
    this.tokens = source.match(TOKEN) ?? [];
  }

  /**
   * A group ends at a stray "}" too, so this goes on until no tokens are left.
   */
  readAll(): string {
    let text = "";
    while (this.position < this.tokens.length) text += this.readGroup();
    return text;
  }

  /** Reads up to the closing brace of the group, or to the end. */
  private readGroup(): string {
    // The outermost text counts as a level, so 39 nested braces are read and the 40th throws.
    if (++this.nesting > MOST_NESTING) throw new RangeError("The formula is nested too deeply");
    let text = "";
    while (this.position < this.tokens.length) {
      const token = this.tokens[this.position++]!;
      if (token === "}") break;
      text += this.readToken(token);
    }
    this.nesting--;
    return text;
  }

  private readToken(token: string): string {
    if (token === "{") return this.readGroup();
    if (token === "^") return this.readScript("^", toSuperscript);
    if (token === "_") return this.readScript("_", toSubscript);
    if (token === "&" || token === "~") return " ";
    if (token.trim() === "") return " ";
    return token.startsWith("\\") && token.length > 1 ? this.readCommand(token.slice(1).replace("*", "")) : token;
  }

  /** Reads the argument of a command: a group or a single token. */
  private readArgument(): string {
    while (this.tokens[this.position]?.trim() === "") this.position++;
    const token = this.tokens[this.position++];
    return token === undefined || token === "}" ? "" : this.readToken(token).trim();
  }

  /**
   * Either the whole script is translated or none of it: "2" gives "²", but "iπ" gives "^(iπ)", as
   * π has no superscript. An empty script vanishes.
   */
  private readScript(sign: string, translate: (text: string) => string | null): string {
    const script = this.readArgument();
    return translate(script) ?? (script.length > 1 ? `${sign}(${script})` : sign + script);
  }

  private readRoot(): string {
    let degree = "";
    if (this.tokens[this.position] === "[") {
      const end = this.tokens.indexOf("]", this.position);
      degree = this.tokens.slice(this.position + 1, end).join("");
      // Without a "]", the rest of the formula is used up and the root stays empty.
      this.position = end < 0 ? this.tokens.length : end + 1;
    }
    return `${toSuperscript(degree) ?? ""}√${enclosed(this.readArgument())}`;
  }

  private readCommand(name: string): string {
    if (SYMBOLS[name]) return SYMBOLS[name];
    if (name === "\\") return "\n";
    if (/^[%&#$_]$/.test(name)) return name;
    if (SPACES.has(name)) return name === "!" ? "" : " ";
    if (STYLES.has(name)) return "";
    if (SIZES.has(name)) {
      // In TeX, the dot in "\left." stands for a bracket that isn't drawn.
      if (this.tokens[this.position] === ".") this.position++;
      return "";
    }
    if (FRACTIONS.has(name)) return `${enclosed(this.readArgument())}/${enclosed(this.readArgument())}`;
    if (name === "sqrt") return this.readRoot();
    if (name === "mathbb") {
      const letter = this.readArgument();
      return BLACKBOARD[letter] ?? letter;
    }
    if (ACCENTS[name]) return this.readArgument() + ACCENTS[name];
    if (name === "begin" || name === "end") {
      if (!MULTILINE.test(this.readArgument())) throw new RangeError("A matrix can't be written as plain text");
      return "";
    }
    // Matches beginnings, such as "textbf" and "mathrm", so "mathbb" must be handled before, or
    // "\mathbb{R}" would lose its "ℝ".
    if (/^(?:text|math|operatorname|mbox|boxed$|under(?:line|brace)$|overbrace$)/.test(name))
      return this.readArgument();
    if (FUNCTION.test(name)) return name;
    throw new RangeError(`\\${name} can't be written as plain text`);
  }
}

/**
 * Writes TeX as plain text for screen readers and copying: "\frac{x^2}{2}" becomes "x²/2". If it can't, returns the
 * TeX.
 */
export function formulaToText(source: string): string {
  if (source.length > LONGEST_FORMULA) return source;
  try {
    const text = new FormulaReader(inlineEquationNumbers(source)).readAll();
    // Line breaks come from "\\" only, as those in the source were read as spaces.
    return text
      .split("\n")
      .map((line) => line.replace(/ {2,}/g, " ").trim())
      .join("\n")
      .trim();
  } catch {
    return source;
  }
}

/** A command of which only the beginning may have arrived, such as "\fra" or "\end{ali". */
const LAST_COMMAND = /\\+(?:[a-zA-Z]*|(?:begin|end)\{[a-zA-Z]*\*?)$/;

/**
 * A complete command at the end is cut off too, so "\alpha" appears once another character follows
 * it.
 */
export const arrivingFormulaToText = (source: string): string => formulaToText(source.replace(LAST_COMMAND, ""));
