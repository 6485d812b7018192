import { hashKey, type Mutation, type QueryClient, type QueryKey } from "@tanstack/react-query";

/** `defineMutation` puts these functions of a change into its `meta`. */
function keyOf(name: "subject" | "deletes", { meta, state }: Mutation): QueryKey {
  const getKey = meta?.[name] as ((variables: unknown) => QueryKey) | undefined;
  return getKey?.(state.variables) ?? [];
}

/** The subject of the change that has these variables. */
function subjectOf(changes: readonly Mutation[], variables: unknown): QueryKey {
  const change = changes.find(({ state }) => state.variables === variables);
  return change ? keyOf("subject", change) : [];
}

/**
 * The latest change of the same subject as that with these variables, running or made, if there is one after it. It
 * replaces the earlier one.
 */
export function findLaterChange(client: QueryClient, variables: unknown): Mutation | undefined {
  const changes = client.getMutationCache().getAll();
  const subject = subjectOf(changes, variables);
  if (subject.length === 0) return undefined;
  const latest = changes.findLast(
    (each) => each.state.status !== "error" && hashKey(keyOf("subject", each)) === hashKey(subject),
  );
  return latest?.state.variables === variables ? undefined : latest;
}

/** Whether it no longer matters that a change has failed: the user has changed the same again, or deleted it. */
export function isOutdated(client: QueryClient, variables: unknown): boolean {
  const changes = client.getMutationCache().getAll();
  const subject = subjectOf(changes, variables);
  const isDeleted = changes.some(
    (each) => each.state.status !== "error" && keyOf("deletes", each).some((id) => subject.includes(id)),
  );
  return isDeleted || findLaterChange(client, variables) !== undefined;
}
