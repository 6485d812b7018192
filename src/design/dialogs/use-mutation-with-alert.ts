import { hashKey, useMutation, useQueryClient, type UseMutationOptions } from "@tanstack/react-query";

import { isReplaced, withCallbacks } from "@/api/mutations";
import { isAboutProjects } from "@/api/queries";
import type { TextKey } from "@/i18n";

import { showFailure } from "./show-failure";

/**
 * Like `useMutation`, but a failure opens an alert with the given title, and a double tap sends the change only once.
 * `onSuccess` runs after the affected lists have been loaded again, even if the view is unmounted by then.
 */
export function useMutationWithAlert<Result, Variables, Snapshot>(
  change: UseMutationOptions<Result, Error, Variables, Snapshot>,
  failureTitle: TextKey,
  onSuccess?: (result: Result, variables: Variables) => void,
) {
  const client = useQueryClient();
  const { mutate, isPending } = useMutation(
    withCallbacks(change, {
      onSuccess,
      onError: (failure, variables) => {
        if (!isReplaced(variables)) showFailure(failureTitle, failure);
        // It may have failed because another member has changed the project or the user's role.
        void client.invalidateQueries({ predicate: isAboutProjects });
      },
    }),
  );
  const isDoubleTap = (variables: Variables): boolean =>
    client.isMutating({
      predicate: ({ options, state }) =>
        options.mutationFn === change.mutationFn &&
        hashKey([state.variables]) === hashKey([variables]) &&
        !isReplaced(state.variables),
    }) > 0;
  return {
    isPending,
    mutate(variables: Variables): void {
      if (!isDoubleTap(variables)) mutate(variables);
    },
  };
}
