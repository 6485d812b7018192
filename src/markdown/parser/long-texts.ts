/** A longer text is read in pieces, so that an update of a very long paragraph doesn't get slower. */
const MIN_PIECE = 3000;
const MAX_PIECE = 5000;
const MOST_TRIES = 5;
const SENTENCE_END = /[.!?…]["'”’)\]]*\s+(?=\S)|[。！？]["”’」』)]*(?=[^\s"”’」』)])/g;

/** Finds the end of the first piece: after a sentence without unmatched markup, if there is one. */
function findPieceEnd(text: string, isComplete: (piece: string) => boolean): number | undefined {
  if (text.length <= MIN_PIECE) return undefined;
  SENTENCE_END.lastIndex = MIN_PIECE;
  for (let tries = 0; tries < MOST_TRIES && SENTENCE_END.exec(text); tries++) {
    const end = SENTENCE_END.lastIndex;
    if (end > MAX_PIECE) break;
    if (isComplete(text.slice(0, end))) return end;
    SENTENCE_END.lastIndex = end;
  }
  if (text.length <= MAX_PIECE) return undefined;
  const space = text.lastIndexOf(" ", MAX_PIECE);
  return space > MIN_PIECE ? space + 1 : MAX_PIECE;
}

type PieceOptions<Result, Options> = {
  /** Whether all markup that begins in a piece also ends in it. */
  isComplete: (piece: string) => boolean;
  read: (piece: string, place: { isFirst: boolean; isLast: boolean }, options: Options) => Result[];
};

/** Reads long texts in pieces. If a text begins with the one before it, the pieces that can't change are reused. */
export function createLongTextReader<Result, Options>({ isComplete, read }: PieceOptions<Result, Options>) {
  let settledText = "";
  let settled: Result[] = [];
  return (text: string, options: Options): Result[] => {
    const isKnown = settledText !== "" && text.startsWith(settledText);
    const results = isKnown ? settled.slice() : [];
    let start = isKnown ? settledText.length : 0;
    let rest = text.slice(start);
    for (let end = findPieceEnd(rest, isComplete); end; end = findPieceEnd(rest, isComplete)) {
      results.push(...read(rest.slice(0, end), { isFirst: start === 0, isLast: false }, options));
      start += end;
      rest = text.slice(start);
    }
    if (start > 0) [settledText, settled] = [text.slice(0, start), results.slice()];
    return [...results, ...read(rest, { isFirst: start === 0, isLast: true }, options)];
  };
}
