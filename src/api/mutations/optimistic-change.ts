import type { QueryClient, QueryKey } from "@tanstack/react-query";

/** A change of cached entries that shows before the service has accepted it. For `onMutate` to return. */
export class OptimisticChange {
  private readonly restore: () => void;

  constructor(
    private readonly client: QueryClient,
    entries: readonly QueryKey[],
    readonly show: () => void,
  ) {
    this.restore = rememberEntries(client, entries);
    show();
  }

  /** Puts the entries back as they were, but for the changes that still wait. Tells whether there are any. */
  takeBack(): boolean {
    this.restore();
    return showPendingChanges(this.client, this);
  }
}

/** Shows the changes again that the service has not answered yet, after others have written to their entries. */
export function showPendingChanges(client: QueryClient, ended?: OptimisticChange): boolean {
  const pending = client
    .getMutationCache()
    .findAll({ status: "pending" })
    .flatMap(({ state: { context } }) => (context instanceof OptimisticChange && context !== ended ? context : []));
  for (const change of pending) change.show();
  return pending.length > 0;
}

/** An entry that the cache has dropped meanwhile belonged to a user who has signed out, and stays away. */
function rememberEntries(client: QueryClient, keys: readonly QueryKey[]): () => void {
  const cache = client.getQueryCache();
  const entries = keys.flatMap((queryKey) => cache.find({ queryKey, exact: true }) ?? []);
  const contents = entries.map((entry) => [entry, entry.state.data] as const);
  return () => {
    for (const [entry, data] of contents) {
      if (cache.get(entry.queryHash) === entry) client.setQueryData(entry.queryKey, data);
    }
  };
}
