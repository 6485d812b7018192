import { useInfiniteQuery } from "@tanstack/react-query";

import { QOI } from "@/api/paged-queries";
import type { ProjectChat } from "@/api/records";

import { projectChatRights, projectRights } from "../project-rights";
import { useProject } from "../use-project";

/** A new chat, or one that no loaded list holds. */
const OWN = { type: "OWNED", isOwnedByCurrentUser: true } as const;

/** Somebody's own chat stands among the shared ones as well. */
function ownershipOf(chatId: string | undefined, mine: readonly ProjectChat[], shared: readonly ProjectChat[]) {
  const isOpen = ({ id }: ProjectChat) => id === chatId;
  const chat = mine.some(isOpen) ? undefined : shared.find(isOpen);
  return chat?.isOwnedByCurrentUser === false ? chat : OWN;
}

/** What the signed-in user may do in the open chat of a project and beside it. */
export function useChatRights(projectId: string, chatId: string | undefined) {
  const { isLost, project = { archived: isLost }, permissions } = useProject(projectId);
  const { data: mine } = useInfiniteQuery(QOI.ProjectChats(projectId, "MY_THREADS"));
  const { data: shared } = useInfiniteQuery(QOI.ProjectChats(projectId, "SHARED_THREADS"));
  const chat = ownershipOf(chatId, mine?.threads ?? [], shared?.threads ?? []);
  return {
    ...projectChatRights(chat, project, permissions),
    startChats: projectRights(project, permissions).startChats,
    isArchived: project.archived === true && !isLost,
  };
}
