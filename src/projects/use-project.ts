import { useQuery, useQueryClient } from "@tanstack/react-query";

import { hasStatus } from "@/api/errors";
import { projectFromLists, QO } from "@/api/queries";

import { useRefetchOnFocus } from "./use-refetch-on-focus";

/** The project was deleted, or the user may no longer see it. Its cached data must not show then either. */
const meansLostAccess = (failure: unknown) => hasStatus(failure, 403, 404);

/** What a query about a project shows. */
export const visibleData = <Data>({ data, error }: { data: Data | undefined; error: unknown }): Data | undefined =>
  meansLostAccess(error) ? undefined : data;

/** A project and the user's permissions in it. Until the project itself is loaded, it shows as in a loaded list. */
export function useProject(id: string) {
  const client = useQueryClient();
  const record = useQuery(QO.ProjectById(id));
  const { permissions } = useQuery(QO.ProjectPermissions(id)).data ?? {};
  useRefetchOnFocus(QO.ProjectById(id).queryKey, QO.ProjectPermissions(id).queryKey);

  const known = record.data ?? projectFromLists(client, id)?.data.project;
  const hasLostAccess = meansLostAccess(record.error);
  return {
    project: hasLostAccess ? undefined : known,
    hasLostAccess,
    permissions,
    /** The request for the project, with its failure. */
    query: record,
  };
}
