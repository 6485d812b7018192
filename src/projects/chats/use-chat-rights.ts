import { useInfiniteQuery } from "@tanstack/react-query";
import { useState } from "react";

import { QOI } from "@/api/paged-queries";
import type { ProjectChat } from "@/api/records";

import { projectChatRights, projectRights } from "../project-rights";
import { useProject } from "../use-project";

/** A new chat, or one that no loaded list holds. */
const OWN = { type: "OWNED", isOwnedByCurrentUser: true } as const;

/** What is known of a chat of somebody else. The user's own chats stand among the shared ones as well. */
function useChatOfOthers(projectId: string, chatId: string | undefined): ProjectChat | undefined {
  const { data: own } = useInfiniteQuery(QOI.ProjectChats(projectId, "MY_THREADS"));
  const { data: shared } = useInfiniteQuery(QOI.ProjectChats(projectId, "SHARED_THREADS"));
  const isOpen = ({ id }: ProjectChat) => id === chatId;
  const isOwn = own?.threads.some(isOpen);
  const listed = isOwn
    ? undefined
    : shared?.threads.find((chat) => isOpen(chat) && chat.isOwnedByCurrentUser === false);
  // Its owner may take it back while it is being read, which doesn't make it the reader's.
  const [known, setKnown] = useState(listed);
  if (listed && listed !== known) setKnown(listed);
  return listed ?? (known?.id === chatId ? known : undefined);
}

/** What the signed-in user may do in the open chat of a project and beside it. */
export function useChatRights(projectId: string, chatId: string | undefined) {
  const { isLost, project = { archived: isLost }, permissions } = useProject(projectId);
  const chat = useChatOfOthers(projectId, chatId) ?? OWN;
  const { startChats } = projectRights(project, permissions);
  return {
    ...projectChatRights(chat, project, permissions),
    startChats,
    /** The text that says why the user can't write. */
    readOnlyReason: isLost
      ? ("errors.notFound" as const)
      : project.archived
        ? ("projects.header.archivedBanner" as const)
        : permissions && !startChats
          ? ("project.roles.VIEWER" as const)
          : undefined,
  };
}
