import { accountMutations } from "./account-mutations";
import { chatMutations } from "./chat-mutations";
import { projectMutations } from "./project-mutations";

export { UnseenChatsError } from "./chat-mutations";
export { showMadeChanges } from "./define-chat-change";
export { freshQuery, withCallbacks } from "./define-mutation";
export { deleteAfterLatePrompts } from "./late-prompts";
export { isReplaced } from "./turns";

/** Mutation options: everything that screens change on the server. */
export const MO = { ...chatMutations, ...projectMutations, ...accountMutations };
