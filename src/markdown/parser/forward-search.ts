export type ForwardSearch = (search: string, from: number) => number;

/** Like `indexOf`, for searches from ever later positions: it remembers results, so that no part is searched twice. */
export function createForwardSearch(text: string): ForwardSearch {
  const found = new Map<string, number>();
  return (search, from) => {
    const known = found.get(search);
    if (known !== undefined && (known < 0 || known >= from)) return known;
    const index = text.indexOf(search, from);
    found.set(search, index);
    return index;
  };
}
