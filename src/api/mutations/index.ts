import { accountMutations } from "./account-mutations";
import { chatMutations } from "./chat-mutations";
import { projectMutations } from "./project-mutations";

export { UnseenChatsError } from "./chat-mutations";
export { trimChatHistory, reloadChatHistory } from "./cached-chats";
export { markDeleted, watchForDeletedChats } from "./deleted-chats";
export { freshQuery, withCallbacks } from "./define-mutation";
export { findLaterChange, isOutdated } from "./later-change";

/** Mutation options: everything that screens change on the server. */
export const MO = { ...chatMutations, ...projectMutations, ...accountMutations };
