import { accountMutations } from "./account-mutations";
import { chatMutations } from "./chat-mutations";
import { projectMutations } from "./project-mutations";

export { forgetOlderChats, startHistoryAnew } from "./cached-chats";
export { endDeletion, keepDeletedChatsAway } from "./deleted-chats";
export { anew, withCallbacks } from "./definition";

/** Mutation options: all that screens change on the server. */
export const MO = { ...chatMutations, ...projectMutations, ...accountMutations };
