import { hashKey, useMutation, useQueryClient, type UseMutationOptions } from "@tanstack/react-query";

import { withCallbacks } from "@/api/mutations";
import { isAboutProjects } from "@/api/queries";
import type { TextKey } from "@/i18n";

import { showFailure } from "./show-failure";

/**
 * Changes something on the server, or tells under this title why it couldn't. What follows a success does so once the
 * lists have been loaded again, also when the view has gone by then. The second of a double tap changes nothing more.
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
      onError: (failure) => {
        showFailure(failureTitle, failure);
        // Somebody may have changed the project or the user's role.
        void client.invalidateQueries({ predicate: isAboutProjects });
      },
    }),
  );
  const isUnderWay = (variables: Variables) =>
    client.isMutating({
      predicate: ({ options, state }) =>
        options.mutationFn === change.mutationFn && hashKey([state.variables]) === hashKey([variables]),
    }) > 0;
  return {
    isPending,
    mutate(variables: Variables): void {
      if (!isUnderWay(variables)) mutate(variables);
    },
  };
}
