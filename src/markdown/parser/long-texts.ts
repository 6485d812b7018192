/** A paragraph longer than this is broken at the end of a sentence, so that a text without any end stays quick. */
const LONG = 3000;
const LONGEST = 5000;
const MOST_TRIES = 5;
const SENTENCE_END = /[.!?…]["'”’)\]]*\s+(?=\S)|[。！？]["”’」』)]*(?=[^\s"”’」』)])/g;

/** Where a very long text is broken: behind a sentence that holds whole signs, if there is one. */
function findBreak(text: string, isWhole: (piece: string) => boolean): number | undefined {
  if (text.length <= LONG) return undefined;
  SENTENCE_END.lastIndex = LONG;
  for (let tries = 0; tries < MOST_TRIES && SENTENCE_END.exec(text); tries++) {
    const end = SENTENCE_END.lastIndex;
    if (end > LONGEST) break;
    if (isWhole(text.slice(0, end))) return end;
    SENTENCE_END.lastIndex = end;
  }
  if (text.length <= LONGEST) return undefined;
  const blank = text.lastIndexOf(" ", LONGEST);
  return blank > LONG ? blank + 1 : LONGEST;
}

type PieceReader<Result, Options> = {
  /** Whether nothing that begins in a piece may end behind it. */
  isWhole: (piece: string) => boolean;
  read: (piece: string, place: { isFirst: boolean; isLast: boolean }, options: Options) => Result[];
};

/** Reads paragraphs piece by piece, of which the one that was read last may have grown. */
export function createLongTextReader<Result, Options>({ isWhole, read }: PieceReader<Result, Options>) {
  let settledText = "";
  let settled: Result[] = [];
  return (text: string, options: Options): Result[] => {
    const isKnown = settledText !== "" && text.startsWith(settledText);
    const results = isKnown ? settled.slice() : [];
    let start = isKnown ? settledText.length : 0;
    let rest = text.slice(start);
    for (let end = findBreak(rest, isWhole); end; end = findBreak(rest, isWhole)) {
      results.push(...read(rest.slice(0, end), { isFirst: start === 0, isLast: false }, options));
      start += end;
      rest = text.slice(start);
    }
    if (start > 0) [settledText, settled] = [text.slice(0, start), results.slice()];
    return [...results, ...read(rest, { isFirst: start === 0, isLast: true }, options)];
  };
}
