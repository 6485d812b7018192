import type { InterfaceLanguage } from "@/i18n";

export type GreetingBand = "late" | "early" | "morning" | "afternoon" | "evening" | "anonymous";
export type GreetingElement = { text: string; isName: boolean };

const VARIANTS = ["first", "second", "third"] as const;

/** Stands in the looked-up text where the name goes. */
export const NAME_MARKER = "{name}";

/** The word of their name by which people are called: for Vietnamese the last one. */
export const calledNameOf = (displayName: string | null | undefined, language: InterfaceLanguage) =>
  displayName
    ?.trim()
    .split(/\s+/)
    .at(language === "vi" ? -1 : 0) || undefined;

function bandAt(hour: number): GreetingBand {
  if (hour >= 23 || hour < 3) return "late";
  if (hour < 7) return "early";
  if (hour < 12) return "morning";
  return hour < 16 ? "afternoon" : "evening";
}

export function chooseGreeting(firstName: string | undefined, hour: number, random: () => number) {
  const variant = VARIANTS[Math.floor(random() * VARIANTS.length)] ?? "first";
  return { band: firstName ? bandAt(hour) : "anonymous", variant } as const;
}

const wordsOf = (text: string): GreetingElement[] =>
  (text.match(/^\s*\S+\s*|\S+\s*/g) ?? []).map((word) => ({ text: word, isName: false }));

/** The greeting in the pieces that are written one after another. */
export function greetingElements(text: string, firstName?: string): GreetingElement[] {
  const [before = "", after] = text.split(NAME_MARKER);
  if (!firstName || after === undefined) return wordsOf(text);
  return [...wordsOf(before), { text: firstName, isName: true }, ...wordsOf(after)];
}

/** The pieces by the words that a line holds together, so that "!" and "さん" never leave the name. */
export function unbreakable(elements: readonly GreetingElement[]): GreetingElement[][] {
  const words: GreetingElement[][] = [];
  for (const element of elements) {
    const word = words.at(-1);
    const isNewWord = element.text.startsWith(" ") || /[ ，、]$/.test(word?.at(-1)?.text ?? " ");
    if (word && !isNewWord) word.push(element);
    else words.push([element]);
  }
  return words;
}
