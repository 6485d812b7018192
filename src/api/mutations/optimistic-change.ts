import { hashKey, type InferDataFromTag, type Query, type QueryClient, type QueryKey } from "@tanstack/react-query";

type Update = (data: unknown) => unknown;

/** An update of one cached query. `update` may run several times, also on data that are already updated. */
export const cacheUpdate = <Key extends QueryKey>(
  queryKey: Key,
  update: (data: InferDataFromTag<unknown, Key>) => InferDataFromTag<unknown, Key>,
) => ({ queryKey, update: update as Update });

/**
 * A change that is shown before the server has accepted it, also on top of data that are loaded meanwhile. Return it
 * from `onMutate`, and call `commit` in `onSuccess` or `rollBack` in `onError`.
 */
export class OptimisticChange {
  private readonly queries: ChangedQuery[];

  constructor(client: QueryClient, updates: readonly ReturnType<typeof cacheUpdate>[]) {
    this.queries = updates.flatMap(({ queryKey, update }) => {
      const query = client.getQueryCache().find({ queryKey, exact: true });
      if (!query) return [];
      const changed = ChangedQuery.of(client, query);
      changed.add(this, update);
      return changed;
    });
  }

  /** Whether the query has been loaded again since the change began. */
  wasReloaded(queryKey: QueryKey): boolean {
    return this.queries.some((query) => query.hash === hashKey(queryKey) && query.wasReloadedSince(this));
  }

  commit(): void {
    for (const query of this.queries) query.finish(this);
  }

  rollBack(): void {
    for (const query of this.queries) query.remove(this);
  }
}

/**
 * A cached query with pending changes: the server's data, and the changes that are applied to them in their order. A
 * committed change is still applied until no change is pending, because later ones may build on it.
 */
class ChangedQuery {
  private static readonly all = new WeakMap<Query, ChangedQuery>();
  private readonly client: QueryClient;
  private readonly query: Query;
  private readonly updates = new Map<OptimisticChange, Update>();
  /** The server's data at the time when each change began. */
  private readonly dataBefore = new Map<OptimisticChange, unknown>();
  private readonly pending = new Set<OptimisticChange>();
  private readonly stopWatching: () => void;
  private serverData: unknown;

  static of(client: QueryClient, query: Query): ChangedQuery {
    const changed = this.all.get(query) ?? new ChangedQuery(client, query);
    this.all.set(query, changed);
    return changed;
  }

  private constructor(client: QueryClient, query: Query) {
    this.client = client;
    this.query = query;
    this.serverData = query.state.data;
    this.stopWatching = client.getQueryCache().subscribe((event) => {
      if (event.query !== query || event.type !== "updated") return;
      if (event.action.type !== "success" || event.action.manual) return;
      this.serverData = query.state.data;
      this.show();
    });
  }

  add(change: OptimisticChange, update: Update): void {
    this.updates.set(change, update);
    this.dataBefore.set(change, this.serverData);
    this.pending.add(change);
    this.show();
  }

  get hash(): string {
    return this.query.queryHash;
  }

  wasReloadedSince(change: OptimisticChange): boolean {
    return this.dataBefore.get(change) !== this.serverData;
  }

  finish(change: OptimisticChange): void {
    this.pending.delete(change);
    if (this.pending.size > 0) return;
    this.stopWatching();
    ChangedQuery.all.delete(this.query);
  }

  remove(change: OptimisticChange): void {
    this.updates.delete(change);
    this.show();
    this.finish(change);
  }

  private show(): void {
    const { queryHash, queryKey, state } = this.query;
    // After a sign-out the query is no longer in the cache, and must not be written there again.
    if (this.serverData === undefined || this.client.getQueryCache().get(queryHash) !== this.query) return;
    const shown = [...this.updates.values()].reduce<unknown>((data, update) => update(data), this.serverData);
    this.client.setQueryData(queryKey, shown, { updatedAt: state.dataUpdatedAt });
    if (state.isInvalidated) this.query.invalidate();
  }
}
