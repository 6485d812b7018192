import { useQuery, useQueryClient } from "@tanstack/react-query";

import { ServiceError } from "@/api/errors";
import { projectFromLists, QO } from "@/api/queries";

import { useRefetchOnFocus } from "./use-refetch-on-focus";

/** The project was deleted, or the user may not see it any more: then its cached data must not show either. */
const isGone = (failure: unknown) => failure instanceof ServiceError && [403, 404].includes(failure.status ?? 0);

/** A project with what the signed-in user may do in it. Until its own record arrives it shows as the lists have it. */
export function useProject(id: string) {
  const client = useQueryClient();
  const record = useQuery(QO.ProjectById(id));
  const { permissions } = useQuery(QO.ProjectPermissions(id)).data ?? {};
  useRefetchOnFocus(QO.ProjectById(id).queryKey, QO.ProjectPermissions(id).queryKey);

  const known = record.data ?? projectFromLists(client, id)?.data.project;
  const isLost = isGone(record.error);
  return {
    project: isLost ? undefined : known,
    isLost,
    permissions,
    /** The request for the project, with its failure. */
    query: record,
  };
}
