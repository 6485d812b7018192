import { hashKey, type Mutation, type QueryClient, type QueryKey } from "@tanstack/react-query";

/** `defineMutation` puts a change's `subject` into its `meta`. */
function subjectOf({ meta, state }: Mutation): string | undefined {
  const subject = meta?.subject as ((variables: unknown) => QueryKey) | undefined;
  return subject && hashKey(subject(state.variables));
}

/**
 * The latest change of the same subject as that with these variables, running or made, if there is one after it. It
 * replaces the earlier one.
 */
export function findLaterChange(client: QueryClient, variables: unknown): Mutation | undefined {
  const changes = client.getMutationCache().getAll();
  const change = changes.find(({ state }) => state.variables === variables);
  const subject = change && subjectOf(change);
  const latest = changes.findLast((each) => subject && each.state.status !== "error" && subjectOf(each) === subject);
  return latest?.state.variables === variables ? undefined : latest;
}
