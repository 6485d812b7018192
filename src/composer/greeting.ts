import type { InterfaceLanguage } from "@/i18n";

export type GreetingBand = "late" | "early" | "morning" | "afternoon" | "evening" | "anonymous";
export type GreetingElement = { text: string; isName: boolean };

const VARIANTS = ["first", "second", "third"] as const;

/** Takes the name's place in the translated text, to find it there. */
export const NAME_MARKER = "{name}";

/** The given name: the first word of the full name, but the last one in Vietnamese. */
export const firstNameOf = (displayName: string | null | undefined, language: InterfaceLanguage) =>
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

/** `random` is a number from 0 to 1, below 1. */
export function chooseGreeting(firstName: string | undefined, hour: number, random: number) {
  const variant = VARIANTS[Math.floor(random * VARIANTS.length)] ?? "first";
  return { band: firstName ? bandAt(hour) : "anonymous", variant } as const;
}

const wordsOf = (text: string): GreetingElement[] =>
  (text.match(/^\s*\S+\s*|\S+\s*/g) ?? []).map((word) => ({ text: word, isName: false }));

/** Splits the greeting into the elements that appear one after another. */
export function greetingElements(text: string, firstName?: string): GreetingElement[] {
  const [before = "", after] = text.split(NAME_MARKER);
  if (!firstName || after === undefined) return wordsOf(text);
  return [...wordsOf(before), { text: firstName, isName: true }, ...wordsOf(after)];
}

/** Groups elements between which a line must not break, so that "!" and "さん" stay with the name. */
export function groupIntoWords(elements: readonly GreetingElement[]): GreetingElement[][] {
  const words: GreetingElement[][] = [];
  for (const element of elements) {
    const word = words.at(-1);
    const isNewWord = element.text.startsWith(" ") || /[ ，、]$/.test(word?.at(-1)?.text ?? " ");
    if (word && !isNewWord) word.push(element);
    else words.push([element]);
  }
  return words;
}
