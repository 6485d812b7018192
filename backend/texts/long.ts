/*
 * Writes a travel book of a requested length by walking through the capitals again and again and
 * filling each chapter from short lists of sentences. Nothing is random: a chapter follows from
 * its number alone, so equal lengths give equal texts. The lists are read with an index that wraps
 * round, which lets a few sentences fill a book of any size.
 */
import { CAPITALS } from "./capitals.ts";

const ARRIVING = [
  "Take the train in if you can: the last half hour tells you more about the country than the airport road ever will.",
  "Arrive in the afternoon, when the light is soft and the first streets don't yet ask anything of you.",
  "The bus from the station is slow and worth it. Sit on the right-hand side.",
  "Leave the suitcase at the station and walk the first kilometre with empty hands.",
];
const EATING = [
  "Eat where the menu is short and the people at the next table are arguing about something local.",
  "Breakfast is the meal to take seriously here. Find a bakery with a queue and join it.",
  "The market hall closes early; go before noon and make a lunch of five small things.",
  "Ask for whatever the kitchen is tired of cooking. It will be excellent.",
  "In the evening, follow the smell of charcoal for two streets and sit down at the first free chair.",
];
/**
 * The three lists of sentences have 4, 5 and 7 entries, which share no factor. Within one pass
 * through the capitals, the same trio can therefore return only after 140 chapters.
 */
const WALKING = [
  "Walk uphill once. Every city explains itself from above.",
  "Choose one museum, one room in it, and one picture in that room. Stay for ten minutes.",
  "The river is the best map. Keep it on your left in the morning and on your right on the way back.",
  "Go where the tram ends. There is always a park, a cemetery or a garden there, and nobody in a hurry.",
  "If it rains, good: the arcades were built for it.",
  "Sundays belong to the neighbourhoods. Bring a ball, a book or a dog, and you will have company.",
  "Look for the second most famous view. It has a bench.",
];
const BRINGING_HOME = [
  "a small bowl",
  "a tin of tea",
  "an old map",
  "a jar of honey",
  "a wooden spoon",
  "a bus ticket",
];

/**
 * The remainder keeps any whole number from 0 up inside the list, so the assertion holds as long
 * as the list is not empty.
 */
const pick = <Item>(items: readonly Item[], place: number): Item => items[place % items.length]!;

function section(place: number): string {
  const [capital, country, remark] = pick(CAPITALS, place);
  // Counts finished passes through the capitals. Added to the index, it shifts the sentences: with
  // 20 capitals, chapter index 20 would otherwise take the same arrival as index 0, since 20
  // divides evenly by 4.
  const visit = Math.floor(place / CAPITALS.length);
  const title = visit === 0 ? capital : `${capital}, once more`;
  const text = `## ${place + 1}. ${title}

*${country}.* ${remark} ${pick(ARRIVING, place + visit)}

${pick(EATING, place + visit)} ${pick(WALKING, place + visit * 3)}
`;
  // Indexes 3, 11, 19 and so on, which are the chapters numbered 4, 12 and 20, get a table. The
  // blank line after the text is needed for Markdown to see it as one.
  if (place % 8 === 3) {
    return `${text}
| | Morning | Evening |
|---|---|---|
| **Go** | ${pick(["the market", "the harbour", "the old town"], place)} | ${pick(["the hill", "the river", "the theatre"], place)} |
| **Bring home** | ${pick(BRINGING_HOME, place)} | ${pick(BRINGING_HOME, place + 1)} |
`;
  }
  if (place % 8 === 6) {
    return `${text}
- **Stay:** ${2 + (place % 3)} nights, near the station
- **Spend:** less than you planned
- **Bring home:** ${pick(BRINGING_HOME, place)}
`;
  }
  return text;
}

/** A travel book in short chapters, of this many characters to within a chapter. */
export function longText(length: number): string {
  const parts = ["Here are notes for a long journey, one capital after the other.\n"];
  // Only chapters count towards the length, not the opening line or the breaks added by join. The
  // check comes before each chapter, so the last one is kept whole; a length of 0 leaves just the
  // opening.
  for (let place = 0, written = 0; written < length; place++) {
    const next = section(place);
    parts.push(next);
    written += next.length;
  }
  return parts.join("\n");
}
