import { hashKey, type Mutation, type MutationFunction, type QueryClient, type QueryKey } from "@tanstack/react-query";

type Change<Result, Variables> = {
  mutationFn?: MutationFunction<Result, Variables>;
  /** `defineMutation` puts a change's `subject` here. */
  meta?: Record<string, unknown>;
};

function subjectOf<Result, Variables>({ meta }: Change<Result, Variables>, variables: Variables): string | undefined {
  const subject = meta?.subject as ((variables: Variables) => QueryKey) | undefined;
  return subject && hashKey(subject(variables));
}

/** The latest change of the same subject, running or made, if there is one after this. It replaces this one. */
export function findLaterChange<Result, Variables>(
  client: QueryClient,
  change: Change<Result, Variables>,
  variables: Variables,
): Mutation<Result, Error, Variables> | undefined {
  const subject = subjectOf(change, variables);
  const changes = client.getMutationCache().getAll() as unknown as Mutation<Result, Error, Variables>[];
  const latest = changes.findLast(
    ({ options, state }) => subject && state.status !== "error" && subjectOf(options, state.variables!) === subject,
  );
  return latest?.state.variables === variables ? undefined : latest;
}
