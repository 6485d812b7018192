import type {
  MutationFunction,
  MutationFunctionContext,
  QueryClient,
  QueryKey,
  UseMutationOptions,
} from "@tanstack/react-query";

import { untilSignOut } from "@/utils/stores";

import { ServiceError } from "../errors";
import { removeFromLists } from "../loaded-lists";

export type Mutation<Result, Variables, Snapshot = unknown> = UseMutationOptions<Result, Error, Variables, Snapshot>;

/**
 * Without a connection a change fails at once, where the user can be told, instead of waiting unseen for one. Nobody
 * hears of it any more once its user has signed out.
 */
export const define = <Result, Variables, Snapshot>(
  mutationFn: MutationFunction<Result, Variables>,
  options?: Omit<Mutation<Result, Variables, Snapshot>, "mutationFn">,
): Mutation<Result, Variables, Snapshot> => ({
  networkMode: "always",
  mutationFn: (variables, context) => untilSignOut(mutationFn(variables, context)),
  ...options,
});

/** Sends a generated operation and gives the payload of its answer. */
export const send =
  <Answer extends { data?: unknown }, Variables>({ mutationFn }: Mutation<Answer, Variables>) =>
  async (variables: Variables, context: MutationFunctionContext): Promise<Answer["data"]> => {
    if (!mutationFn) throw new Error("A generated mutation has no mutationFn.");
    return (await mutationFn(variables, context)).data;
  };

/** Sends a generated deletion. What is gone already, by another device or before it was stored, counts as deleted. */
export const sendDeletion = <Answer extends { data?: unknown }, Variables>(deletion: Mutation<Answer, Variables>) => {
  const deleteIt = send(deletion);
  return (variables: Variables, context: MutationFunctionContext) =>
    deleteIt(variables, context).catch((failure: unknown) => {
      if (!(failure instanceof ServiceError && failure.status === 404)) throw failure;
    });
};

/** Ends when all that is on screen of these entries has been loaded again. */
export const refresh = (client: QueryClient, ...keys: readonly QueryKey[]) =>
  Promise.all(keys.map((queryKey) => client.invalidateQueries({ queryKey })));

type KeysOf<Variables> = (variables: Variables) => readonly QueryKey[];

/** For `onSuccess`. */
export const refreshOnSuccess =
  <Variables>(keysOf: KeysOf<Variables>) =>
  (_result: unknown, variables: Variables, _snapshot: unknown, { client }: MutationFunctionContext) =>
    refresh(client, ...keysOf(variables));

/** For `onSettled`: the lists then show what the service has, whatever came of the change. */
export const refreshWhenSettled =
  <Variables>(keysOf: KeysOf<Variables>) =>
  (_result: unknown, _error: unknown, variables: Variables, _snapshot: unknown, { client }: MutationFunctionContext) =>
    refresh(client, ...keysOf(variables));

/** For the `onSettled` of a deletion: what has gone leaves its lists at once. After a failure they are loaded again. */
export const removeWhenSettled =
  <Variables>(goneOf: (variables: Variables) => { queryKey: QueryKey; ids: readonly string[] }) =>
  (_result: unknown, error: unknown, variables: Variables, _snapshot: unknown, { client }: MutationFunctionContext) => {
    const { queryKey, ids } = goneOf(variables);
    return error ? refresh(client, queryKey) : removeFromLists(client, queryKey, ids);
  };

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
