/**
 * For `filter`: keeps the first item with each id. An item that moved to a later page of a list while the pages were
 * loaded would show twice.
 */
export function uniqueById(): (item: { id: string }) => boolean {
  const seen = new Set<string>();
  return ({ id }) => !seen.has(id) && Boolean(seen.add(id));
}
