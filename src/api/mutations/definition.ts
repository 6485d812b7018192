import {
  hashKey,
  type MutationFunction,
  type MutationFunctionContext,
  type QueryClient,
  type QueryKey,
  type UseMutationOptions,
} from "@tanstack/react-query";

import { resetOnSignOut, untilSignOut } from "@/utils/stores";

import { ServiceError } from "../errors";
import { removeFromLists } from "../loaded-lists";

export type Mutation<Result, Variables, Snapshot = unknown> = UseMutationOptions<Result, Error, Variables, Snapshot>;

type Options<Result, Variables, Snapshot> = Omit<Mutation<Result, Variables, Snapshot>, "mutationFn"> & {
  /** What the change alters on the server. It is loaded again, whatever came of the change. */
  alters?: (variables: Variables) => readonly QueryKey[];
  /** What leaves lists that may be long. They are loaded again only if it didn't. */
  removes?: (variables: Variables) => { queryKey: QueryKey; ids: readonly string[] };
  /** Asks the server whether the change is made, and gives its result if so. */
  find?: (variables: Variables, context: MutationFunctionContext) => Promise<Result | false | undefined>;
};

/**
 * Without a connection a change fails at once, where the user can be told, instead of waiting unseen for one. Nobody
 * hears of it any more once its user has signed out.
 */
export const define = <Result, Variables, Snapshot>(
  mutationFn: MutationFunction<Result, Variables>,
  { alters = () => [], removes, find, ...options }: Options<Result, Variables, Snapshot> = {},
): Mutation<Result, Variables, Snapshot> => ({
  networkMode: "always",
  ...options,
  mutationFn: (variables, context) =>
    find
      ? sendOrFind(mutationFn(variables, context), () => find(variables, context))
      : untilSignOut(mutationFn(variables, context)),
  onSuccess: async (...event) => {
    await options.onSuccess?.(...event);
    const [, variables, , { client }] = event;
    const gone = removes?.(variables);
    await Promise.all([
      refresh(client, ...alters(variables)),
      gone && removeFromLists(client, gone.queryKey, gone.ids),
    ]);
  },
  onSettled: async (...event) => {
    await options.onSettled?.(...event);
    const [, failure, variables, , { client }] = event;
    const gone = removes?.(variables);
    if (failure) await refresh(client, ...alters(variables), ...(gone ? [gone.queryKey] : []));
  },
});

/** No response has come from the server, or one that says that things are not as this device knows them. */
const mayBeMade = (failure: unknown): boolean =>
  !(failure instanceof ServiceError) || [403, 404, 409, 502, 504].includes(failure.status ?? 0);

/**
 * The result of a change. One whose request failed may be made all the same: only the response was lost, or another
 * device was faster.
 */
async function sendOrFind<Result>(
  change: Promise<Result>,
  find: () => Promise<Result | false | undefined>,
): Promise<Result> {
  try {
    return await untilSignOut(change);
  } catch (failure) {
    const found = mayBeMade(failure) && (await untilSignOut(find().catch(() => false as const)));
    if (!found) throw failure;
    return found;
  }
}

/** The way to ask for each creation of which nobody could say whether it was made. */
const unanswered = new Map<string, () => Promise<unknown>>();
resetOnSignOut(() => unanswered.clear());

/** For what a second try would make twice: it asks first what has become of the one before. */
export async function createOnce<Result>(
  wish: QueryKey,
  create: () => Promise<Result>,
  find: () => Promise<Result | false | undefined>,
): Promise<Result> {
  const key = hashKey(wish);
  const findEarlier = unanswered.get(key) as typeof find | undefined;
  const made = findEarlier && (await untilSignOut(findEarlier()));
  unanswered.set(key, findEarlier ?? find);
  const result = made || (await sendOrFind(create(), find));
  unanswered.delete(key);
  return result;
}

const isGone = (failure: unknown) => failure instanceof ServiceError && failure.status === 404;

/**
 * What is gone already, by another device or before it was stored, counts as deleted. So one whose response was lost
 * can be sent once more.
 */
export const defineDeletion = <Variables, Snapshot>(
  deletion: MutationFunction<unknown, Variables>,
  options?: Omit<Options<unknown, Variables, Snapshot>, "find">,
): Mutation<unknown, Variables, Snapshot> => {
  const deleteIt = (variables: Variables, context: MutationFunctionContext) =>
    deletion(variables, context).catch((failure: unknown) => {
      if (!isGone(failure)) throw failure;
    });
  return define(deleteIt, { ...options, find: (...change) => deleteIt(...change).then(() => true) });
};

/** The server refuses a request for several things if one of them is gone already: then each is deleted by itself. */
export async function deleteTogether<Item>(
  items: readonly Item[],
  deleteAll: () => Promise<unknown>,
  deleteOne: (item: Item) => Promise<unknown>,
): Promise<void> {
  try {
    await deleteAll();
  } catch (failure) {
    if (!isGone(failure)) throw failure;
    await deleteEach(items, deleteOne);
  }
}

/** One that fails takes none of the others along. */
export async function deleteEach<Item>(items: readonly Item[], deleteOne: (item: Item) => Promise<unknown>) {
  const ends = await Promise.allSettled(items.map(deleteOne));
  const failure = ends.find((end) => end.status === "rejected" && !isGone(end.reason));
  if (failure?.status === "rejected") throw failure.reason;
}

/** Sends a generated operation and gives the payload of its response. */
export const send =
  <Envelope extends { data?: unknown }, Variables>({ mutationFn }: Mutation<Envelope, Variables>) =>
  async (variables: Variables, context: MutationFunctionContext): Promise<Envelope["data"]> => {
    if (!mutationFn) throw new Error("A generated mutation has no mutationFn.");
    return (await mutationFn(variables, context)).data;
  };

/**
 * Options for `client.query` that load an entry as the server has it now. A request on its way may be older, and
 * without a connection it has to fail instead of waiting for one.
 */
export async function anew<Entry extends { queryKey: QueryKey }>(client: QueryClient, entry: Entry) {
  await client.cancelQueries({ queryKey: entry.queryKey, exact: true });
  return { ...entry, staleTime: 0, networkMode: "always" as const };
}

/** Ends when all that is on screen of these entries has been loaded again. */
export const refresh = (client: QueryClient, ...keys: readonly QueryKey[]) =>
  Promise.all(keys.map((queryKey) => client.invalidateQueries({ queryKey })));

type Callbacks<Result, Variables, Snapshot> = Pick<
  Mutation<Result, Variables, Snapshot>,
  "onSuccess" | "onError" | "onSettled"
>;

/**
 * Adds a screen's callbacks to a definition. Each runs after the definition's own has ended, and the mutation waits
 * for both. The variables may hold more than the definition needs, for the callbacks to read.
 */
export function withCallbacks<Result, Needed, Snapshot, Variables extends Needed = Needed>(
  base: Mutation<Result, Needed, Snapshot>,
  extra: Callbacks<Result, Variables, Snapshot>,
): Mutation<Result, Variables, Snapshot> {
  return {
    ...base,
    onSuccess: async (...event) => {
      await untilSignOut(base.onSuccess?.(...event));
      await extra.onSuccess?.(...event);
    },
    onError: async (...event) => {
      await untilSignOut(base.onError?.(...event));
      await extra.onError?.(...event);
    },
    onSettled: async (...event) => {
      await untilSignOut(base.onSettled?.(...event));
      await extra.onSettled?.(...event);
    },
  };
}
