import { resetOnSignOut } from "@/utils/stores";

/** The chats of the prompts that were sent, by the prompts' ids. */
const chatIds = new Map<string, string>();
resetOnSignOut(() => chatIds.clear());

/** Call it when a prompt is sent. Returns the function to call when its whole answer has arrived. */
export function trackPrompt(promptId: string, chatId: string): () => void {
  chatIds.set(promptId, chatId);
  return () => void chatIds.delete(promptId);
}

/** The prompts of a chat without a whole answer. The server may still receive them, also when they have failed here. */
export const unansweredPrompts = (chatId: string): string[] =>
  [...chatIds.keys()].filter((promptId) => chatIds.get(promptId) === chatId);
