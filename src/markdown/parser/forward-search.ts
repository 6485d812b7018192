export type ForwardSearch = (wanted: string, from: number) => number;

/** Finds the next place of something from ever later positions, and reads no stretch of the text twice. */
export function createForwardSearch(text: string): ForwardSearch {
  const places = new Map<string, number>();
  return (wanted, from) => {
    const known = places.get(wanted);
    if (known !== undefined && (known < 0 || known >= from)) return known;
    const place = text.indexOf(wanted, from);
    places.set(wanted, place);
    return place;
  };
}
