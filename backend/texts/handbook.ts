/** One long answer with everything that markdown has. */
export const HANDBOOK = `# A small search engine, from scratch

You have a few thousand notes and want to find the right one while you type. That needs no server and no library: an **inverted index**, a **score**, and some care with **prefixes**. This walk-through builds all three, in about a hundred lines.

## 1. What we are building

- [x] Finds notes that contain all the words you typed
- [x] Treats the last word as unfinished, so that \`garl\` finds *garlic*
- [x] Puts the best match first
- [ ] Corrects typing mistakes (left out on purpose; see the end)

The whole thing rests on one idea:

> Don't look for words in notes. Look for notes in words.

## 2. From text to words

First every note is cut into words. The rules are simple, but they have to be the *same* for notes and for queries.

\`\`\`ts
const ACCENTS = /\\p{Diacritic}/gu;

/** "Crème brûlée, twice!" becomes ["creme", "brulee", "twice"]. */
export function wordsOf(text: string): string[] {
  return text.normalize("NFD").replace(ACCENTS, "").toLowerCase().match(/[\\p{L}\\p{N}]+/gu) ?? [];
}
\`\`\`

| Input | Words | Why it matters |
|:--|:--|:--|
| \`Crème brûlée\` | creme, brulee | Few people type accents on a phone |
| \`it's\` | it, s | Harmless: both halves are cut in the same way |
| \`3.5 kg\` | 3, 5, kg | Numbers are worth finding too |
| \`東京タワー\` | 東京タワー | One long word; languages without spaces need more |

## 3. The index

The index maps each word to the notes that contain it, with a count. For the two notes *"garlic soup"* and *"garlic bread with garlic butter"* it looks like this:

\`\`\`json
{
  "garlic": { "1": 1, "2": 2 },
  "soup": { "1": 1 },
  "bread": { "2": 1 },
  "butter": { "2": 1 }
}
\`\`\`

Building it takes one pass:

\`\`\`ts
type Note = { id: number; text: string };
type Index = { postings: Map<string, Map<number, number>>; lengths: Map<number, number> };

export function buildIndex(notes: Note[]): Index {
  const index: Index = { postings: new Map(), lengths: new Map() };
  for (const { id, text } of notes) {
    const words = wordsOf(text);
    index.lengths.set(id, words.length);
    for (const word of words) {
      const posting = index.postings.get(word) ?? new Map<number, number>();
      posting.set(id, (posting.get(id) ?? 0) + 1);
      index.postings.set(word, posting);
    }
  }
  return index;
}
\`\`\`

### How large does it get?

| Notes | Words in all | Index in memory | Time to build |
|--:|--:|--:|--:|
| 100 | 12,000 | 0.4 MB | 6 ms |
| 1,000 | 118,000 | 2.9 MB | 48 ms |
| 10,000 | 1,170,000 | 21 MB | 510 ms |

Up to some thousand notes you can simply build it at the start. Beyond that, store it.

## 4. The score

Not every hit is worth the same. Three observations are enough:

1. A **rare word** says more than a common one.
   - *saffron* appears in 4 notes: strong
   - *salt* appears in 600: weak
2. A word that appears **often in one note** says more, but not without end.
   1. The second time counts a lot.
   2. The tenth hardly counts at all.
3. A hit in a **short note** says more than the same hit in a long one.

Put together, this is a formula that has served search engines since the nineties:

\`\`\`ts
const FADE = 1.2; // how fast repetitions stop counting
const LENGTH_WEIGHT = 0.75;

function scoreOf(count: number, length: number, averageLength: number, notesWithWord: number, notes: number): number {
  const rarity = Math.log(1 + (notes - notesWithWord + 0.5) / (notesWithWord + 0.5));
  const size = 1 - LENGTH_WEIGHT + (LENGTH_WEIGHT * length) / averageLength;
  return (rarity * count * (FADE + 1)) / (count + FADE * size);
}
\`\`\`

## 5. Searching while you type

The last word is unfinished, so it stands for every word that begins with it. Keep the words sorted, and a binary search finds the first one:

\`\`\`python
from bisect import bisect_left

def words_with_prefix(sorted_words: list[str], prefix: str) -> list[str]:
    start = bisect_left(sorted_words, prefix)
    end = bisect_left(sorted_words, prefix + "\\uffff")
    return sorted_words[start:end]
\`\`\`

And since people type faster than they read, begin only when they pause:

\`\`\`css
/* The results stay where they are while new ones are on their way. */
.results[data-stale] { opacity: 0.6; transition: opacity 120ms; }
\`\`\`

## 6. Trying it

\`\`\`bash
$ node search.js "garl soup"
1. Roasted garlic soup        4.81
2. Onion soup, the slow way   2.07
3. What to do with leek tops  1.94
\`\`\`

If a result surprises you, print the score of each word. Nine times out of ten a very common word is to blame, and the cure is a better note, not a better formula.

---

## What I left out

**Typing mistakes.** They need a second index, of letter triples. It is worth the trouble only when people search for names.

**Word stems.** *Cooking* and *cooked* are different words here. The prefix search hides that surprisingly well.

**Ranking by date.** Add it last, and weakly: \`score * (1 + 0.2 / ageInMonths)\`. Otherwise yesterday's shopping list wins every search.

Would you like the typing mistakes after all? They fit into another forty lines.`;
