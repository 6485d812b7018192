/** For a filter: what moved to a later page while pages were loaded shows in its first place only. */
export function firstOfEach(): (item: { id: string }) => boolean {
  const seen = new Set<string>();
  return ({ id }) => !seen.has(id) && Boolean(seen.add(id));
}
