import { hashKey, type InferDataFromTag, type Query, type QueryClient, type QueryKey } from "@tanstack/react-query";

type Update = (data: unknown) => unknown;

/** How a change alters one entry of the cache. It may run many times, also on what has it already. */
export const alter = <Key extends QueryKey>(
  queryKey: Key,
  update: (data: InferDataFromTag<unknown, Key>) => InferDataFromTag<unknown, Key>,
) => ({ queryKey, update: update as Update });

/**
 * A change that shows before the server has accepted it, whatever else comes in meanwhile. For `onMutate` to return;
 * in the end it is either kept or taken back.
 */
export class OptimisticChange {
  private readonly entries: ChangedEntry[];

  constructor(client: QueryClient, alterations: readonly ReturnType<typeof alter>[]) {
    this.entries = alterations.flatMap(({ queryKey, update }) => {
      const query = client.getQueryCache().find({ queryKey, exact: true });
      if (!query) return [];
      const entry = ChangedEntry.of(client, query);
      entry.add(this, update);
      return entry;
    });
  }

  /** Whether the server has sent the entry again since the change began. */
  wasOvertakenIn(queryKey: QueryKey): boolean {
    return this.entries.some((entry) => entry.hash === hashKey(queryKey) && entry.hasNewsSince(this));
  }

  keep(): void {
    for (const entry of this.entries) entry.settle(this);
  }

  takeBack(): void {
    for (const entry of this.entries) entry.remove(this);
  }
}

/**
 * An entry with changes on the way: what the server has sent, and the changes laid over it in their order. Accepted
 * ones stay among them until the last has ended, for those after them were made on top.
 */
class ChangedEntry {
  private static readonly all = new WeakMap<Query, ChangedEntry>();
  private readonly client: QueryClient;
  private readonly query: Query;
  private readonly updates = new Map<OptimisticChange, Update>();
  /** What the server had sent when each change began. */
  private readonly origins = new Map<OptimisticChange, unknown>();
  private readonly pending = new Set<OptimisticChange>();
  private readonly stopWatching: () => void;
  private sent: unknown;

  static of(client: QueryClient, query: Query): ChangedEntry {
    const entry = this.all.get(query) ?? new ChangedEntry(client, query);
    this.all.set(query, entry);
    return entry;
  }

  private constructor(client: QueryClient, query: Query) {
    this.client = client;
    this.query = query;
    this.sent = query.state.data;
    this.stopWatching = client.getQueryCache().subscribe((event) => {
      if (event.query !== query || event.type !== "updated") return;
      if (event.action.type !== "success" || event.action.manual) return;
      this.sent = query.state.data;
      this.show();
    });
  }

  add(change: OptimisticChange, update: Update): void {
    this.updates.set(change, update);
    this.origins.set(change, this.sent);
    this.pending.add(change);
    this.show();
  }

  get hash(): string {
    return this.query.queryHash;
  }

  hasNewsSince(change: OptimisticChange): boolean {
    return this.origins.get(change) !== this.sent;
  }

  settle(change: OptimisticChange): void {
    this.pending.delete(change);
    if (this.pending.size > 0) return;
    this.stopWatching();
    ChangedEntry.all.delete(this.query);
  }

  remove(change: OptimisticChange): void {
    this.updates.delete(change);
    this.show();
    this.settle(change);
  }

  private show(): void {
    const { queryHash, queryKey, state } = this.query;
    // One that the cache has dropped meanwhile belonged to a user who has signed out, and stays away.
    if (this.sent === undefined || this.client.getQueryCache().get(queryHash) !== this.query) return;
    const shown = [...this.updates.values()].reduce<unknown>((data, update) => update(data), this.sent);
    this.client.setQueryData(queryKey, shown, { updatedAt: state.dataUpdatedAt });
    if (state.isInvalidated) this.query.invalidate();
  }
}
