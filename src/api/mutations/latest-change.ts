import {
  hashKey,
  type MutationFunction,
  type Mutation as RunningMutation,
  type QueryClient,
  type QueryKey,
} from "@tanstack/react-query";

type Change<Result, Variables> = {
  mutationFn?: MutationFunction<Result, Variables>;
  /** May have a function `subject`, which says what the change is about. */
  meta?: Record<string, unknown>;
};
type Running<Result, Variables> = RunningMutation<Result, Error, Variables>;

export const isEqualChange = <Result, Variables>(
  { options, state }: Running<Result, Variables>,
  { mutationFn }: Change<Result, Variables>,
  variables: Variables,
): boolean => options.mutationFn === mutationFn && hashKey([state.variables]) === hashKey([variables]);

/**
 * The latest change of the same subject, running or made. It replaces the others. A change without a subject is only
 * replaced by an equal one.
 */
export function findLatestChange<Result, Variables>(
  client: QueryClient,
  change: Change<Result, Variables>,
  variables: Variables,
): Running<Result, Variables> | undefined {
  const subjectOf = ({ meta }: Change<Result, Variables>, changed: Variables | undefined) => {
    const subject = meta?.subject as ((changed: Variables | undefined) => QueryKey) | undefined;
    return subject && hashKey(subject(changed));
  };
  const subject = subjectOf(change, variables);
  const changes = client.getMutationCache().getAll() as unknown as Running<Result, Variables>[];
  return changes.findLast((other) => {
    if (other.state.status === "error") return false;
    return subject
      ? subjectOf(other.options, other.state.variables) === subject
      : isEqualChange(other, change, variables);
  });
}
