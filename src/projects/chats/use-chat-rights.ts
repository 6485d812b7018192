import { useInfiniteQuery } from "@tanstack/react-query";
import { useState } from "react";

import { QOI } from "@/api/paged-queries";
import type { ProjectChat } from "@/api/records";

import { projectChatRights, projectRights } from "../project-rights";
import { useProject } from "../use-project";

/** The rights of new chats, and of chats that are in no loaded list. */
const OWN_CHAT = { type: "OWNED", isOwnedByCurrentUser: true } as const;

/** The chat as the lists have it, if it is another user's. The list of shared chats has the user's own as well. */
function useChatOfOthers(projectId: string, chatId: string | undefined): ProjectChat | undefined {
  const { data: own } = useInfiniteQuery(QOI.ProjectChats(projectId, "MY_THREADS"));
  const { data: shared } = useInfiniteQuery(QOI.ProjectChats(projectId, "SHARED_THREADS"));
  const isOpen = ({ id }: ProjectChat) => id === chatId;
  const isOwn = own?.threads.some(isOpen);
  const listed = isOwn
    ? undefined
    : shared?.threads.find((chat) => isOpen(chat) && chat.isOwnedByCurrentUser === false);
  // Once its owner stops sharing it, no list has it. It must not be taken for the user's own then.
  const [lastListed, setLastListed] = useState(listed);
  if (listed && listed !== lastListed) setLastListed(listed);
  return listed ?? (lastListed?.id === chatId ? lastListed : undefined);
}

/** What the user may do in the open chat of a project, and whether they may start others. */
export function useChatRights(projectId: string, chatId: string | undefined) {
  const { hasLostAccess, project = { archived: hasLostAccess }, permissions } = useProject(projectId);
  const chat = useChatOfOthers(projectId, chatId) ?? OWN_CHAT;
  const { startChats } = projectRights(project, permissions);
  return {
    ...projectChatRights(chat, project, permissions),
    startChats,
    /** The text that says why the user can't write. */
    readOnlyReason: hasLostAccess
      ? ("errors.notFound" as const)
      : project.archived
        ? ("projects.header.archivedBanner" as const)
        : permissions && !startChats
          ? ("project.members.viewOnly" as const)
          : undefined,
  };
}
