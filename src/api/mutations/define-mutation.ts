import {
  hashKey,
  type MutationFunction,
  type MutationFunctionContext,
  type QueryClient,
  type QueryKey,
  type UseMutationOptions,
} from "@tanstack/react-query";

import { resetOnSignOut, untilSignOut } from "@/utils/stores";

import { hasStatus, isResponseLost } from "../errors";
import { updateLists, type ListChange } from "../cached-lists";
import { takeTurn } from "./turns";

type Mutation<Result, Variables, Snapshot = unknown> = UseMutationOptions<Result, Error, Variables, Snapshot>;

export type Options<Result, Variables> = Pick<Mutation<Result, Variables>, "meta" | "onSuccess" | "onError"> & {
  /** The queries that the change affects. They are reloaded, also when it has failed. */
  invalidates?: (variables: Variables) => readonly QueryKey[];
  /** The same for lists that may have many pages. All pages are only reloaded when the change has failed. */
  updates?: (variables: Variables) => ListChange | readonly ListChange[];
  /** Sending the change twice does no harm, so it is sent again when its response was lost. */
  isRepeatable?: boolean;
  /** For other changes whose response was lost: asks the server whether the change was made, and returns its result. */
  find?: (variables: Variables, context: MutationFunctionContext) => Promise<Result | false | undefined>;
  /** See `Turn`. */
  subjects?: (variables: Variables) => readonly string[];
  /** By default there is one for each subject. */
  queues?: (variables: Variables) => readonly string[];
  isUrgent?: boolean;
};

/**
 * The options of a mutation. Without a connection it fails at once, so that the user learns of it; React Query would
 * wait for a connection. After a sign-out its callbacks aren't called any more.
 */
export const defineMutation = <Result, Variables>(
  mutationFn: MutationFunction<Result, Variables>,
  {
    invalidates = () => [],
    updates = () => [],
    isRepeatable = false,
    find,
    subjects = () => [],
    queues = subjects,
    isUrgent = false,
    ...options
  }: Options<Result, Variables> = {},
): Mutation<Result, Variables, () => void> => ({
  networkMode: "always",
  ...options,
  // React Query sends the request when this has resolved.
  onMutate: (variables) =>
    untilSignOut(takeTurn(variables, { subjects: subjects(variables), queues: queues(variables), isUrgent })),
  mutationFn: (variables, context) => {
    const send = () => mutationFn(variables, context);
    if (isRepeatable) return sendOrRepeat(send);
    return find ? sendOrFind(send(), () => find(variables, context)) : untilSignOut(send());
  },
  onSuccess: async (...event) => {
    await options.onSuccess?.(...event);
    const [, variables, endTurn, { client }] = event;
    endTurn();
    const lists = [updates(variables)].flat();
    await Promise.all([reload(client, ...invalidates(variables)), ...lists.map((list) => updateLists(client, list))]);
  },
  onError: async (...event) => {
    await options.onError?.(...event);
    const [, variables, endTurn, { client }] = event;
    endTurn?.();
    const lists = [updates(variables)].flat();
    void reload(client, ...invalidates(variables), ...lists.map(({ queryKey }) => queryKey));
  },
});

export const isGone = (failure: unknown) => hasStatus(failure, 404);

/** For a request that does no harm when it is sent twice. */
export async function sendOrRepeat<Result>(send: () => Promise<Result>): Promise<Result> {
  try {
    return await untilSignOut(send());
  } catch (failure) {
    if (!isResponseLost(failure)) throw failure;
    return untilSignOut(send());
  }
}

/**
 * Waits for a change. If its request fails, looks for the change on the server: perhaps only the response was lost, or
 * another device has made the same change.
 */
export async function sendOrFind<Result>(
  change: Promise<Result>,
  find: () => Promise<Result | false | undefined>,
): Promise<Result> {
  try {
    return await untilSignOut(change);
  } catch (failure) {
    // These refusals mean that the data on the server have changed, perhaps by this very request.
    const mayHaveSucceeded = isResponseLost(failure) || hasStatus(failure, 403, 404, 409);
    const found = mayHaveSucceeded && (await untilSignOut(find().catch(() => false as const)));
    if (!found) throw failure;
    return found;
  }
}

/** For each creation that may have succeeded or not, the function that looks for its result. */
const unconfirmed = new Map<string, () => Promise<unknown>>();
resetOnSignOut(() => unconfirmed.clear());

/**
 * Creates something that a second attempt would create twice, so it first looks for the result of the earlier attempt.
 * `key` is the same for both.
 */
export async function createOnce<Result>(
  key: QueryKey,
  create: () => Promise<Result>,
  find: () => Promise<Result | false | undefined>,
): Promise<Result> {
  const hash = hashKey(key);
  const findEarlier = unconfirmed.get(hash) as typeof find | undefined;
  const found = findEarlier && (await untilSignOut(findEarlier()));
  unconfirmed.set(hash, find);
  const result = found || (await sendOrFind(create(), find));
  unconfirmed.delete(hash);
  return result;
}

/** Sends a deletion. A 404 counts as success: another device or an earlier attempt has deleted it. */
export const unlessGone =
  <Variables>(deletion: MutationFunction<unknown, Variables>): MutationFunction<unknown, Variables> =>
  (variables, context) =>
    deletion(variables, context).catch((failure: unknown) => {
      if (!isGone(failure)) throw failure;
    });

/** The options of a mutation that deletes something. */
export const defineDeletion = <Variables>(
  deletion: MutationFunction<unknown, Variables>,
  options?: Omit<Options<unknown, Variables>, "find">,
) => defineMutation(unlessGone(deletion), { isRepeatable: true, ...options });

/** The server refuses to delete several items if one of them is already gone. Then each is deleted by itself. */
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

/** Deletes each item by itself. Rejects if one fails, after all others have been tried. */
export async function deleteEach<Item>(items: readonly Item[], deleteOne: (item: Item) => Promise<unknown>) {
  const outcomes = await Promise.allSettled(items.map(deleteOne));
  const failure = outcomes.find((outcome) => outcome.status === "rejected" && !isGone(outcome.reason));
  if (failure?.status === "rejected") throw failure.reason;
}

/** Makes a mutation function of a generated operation, which returns the `data` of the response. */
export const sendOperation =
  <Envelope extends { data?: unknown }, Variables>({ mutationFn }: Mutation<Envelope, Variables>) =>
  async (variables: Variables, context: MutationFunctionContext): Promise<Envelope["data"]> => {
    if (!mutationFn) throw new Error("A generated mutation has no mutationFn.");
    return (await mutationFn(variables, context)).data;
  };

/**
 * Options for `client.query` that load the current data from the server. Cancels a running request, whose response may
 * be older. Without a connection the query fails instead of waiting for one.
 */
export async function freshQuery<Entry extends { queryKey: QueryKey }>(client: QueryClient, entry: Entry) {
  await client.cancelQueries({ queryKey: entry.queryKey, exact: true });
  return { ...entry, staleTime: 0, networkMode: "always" as const };
}

/** Reloads the queries that are on screen, and marks the others as outdated. Resolves when all are loaded. */
export const reload = (client: QueryClient, ...keys: readonly QueryKey[]) =>
  Promise.all(keys.map((queryKey) => client.invalidateQueries({ queryKey })));

type Callbacks<Result, Variables, Snapshot> = Pick<
  Mutation<Result, Variables, Snapshot>,
  "onSuccess" | "onError" | "onSettled"
>;

/**
 * Adds a screen's callbacks to a mutation. Each runs after the mutation's own callback has ended. The variables may
 * have more fields than the mutation needs, for the callbacks to read.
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
