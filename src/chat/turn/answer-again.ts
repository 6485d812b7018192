/*
 * Starts a further turn from a message the chat already has: either a new answer to the same
 * prompt, or a changed prompt with its answer. Both paths read the model choice, put the new
 * messages into the chat store and only then pass their ids to `runTurn`. Both return silently
 * while an answer is being generated or no model choice is known.
 */
import { currentModelChoice } from "@/models/catalogue";
import { randomUUID } from "@/platform/random-uuid";

import { getTextFromParts } from "../parts/message-part";
import { ROOT_ID, type NewMessage, type ThreadMessage } from "../tree/message-tree";
import type { ChatSession } from "./chat-session";
import { runTurn } from "./run-turn";
import { newAnswer } from "./send-prompt";

/** Has a prompt answered once more, beside its earlier answers. */
export async function regenerateAnswer(chat: ChatSession, { parentId }: ThreadMessage): Promise<void> {
  const { tree, isGenerating, appendMessages } = chat.chatStore.getState();
  const choice = currentModelChoice(chat.queryClient);
  const prompt = tree.get(parentId ?? "");
  // An answer whose parent is not in the tree, or is not a user message, has no prompt to send
  // again.
  if (isGenerating || !choice || prompt?.role !== "user") return;

  const answer = newAnswer(choice);
  appendMessages(prompt.id, [answer]);
  await runTurn(chat, {
    ...choice,
    kind: "regenerate",
    attachments: prompt.attachments ?? [],
    childId: answer.id,
    content: getTextFromParts(prompt.parts),
    messageId: prompt.id,
    parentId: prompt.parentId ?? ROOT_ID,
  });
}

/** Sends a changed prompt on a branch of its own, beside the one it was. */
export async function editPrompt(chat: ChatSession, edited: ThreadMessage, content: string): Promise<void> {
  const { isGenerating, appendMessages } = chat.chatStore.getState();
  const choice = currentModelChoice(chat.queryClient);
  if (isGenerating || !choice) return;

  const { attachments = [], parentId } = edited;
  // The new id leaves the edited message as it is, and the shared `parentId` makes the two
  // siblings.
  const prompt: NewMessage = {
    id: randomUUID(),
    role: "user",
    status: "SUCCESS",
    attachments,
    parts: [{ type: "text", text: content }],
  };
  const answer = newAnswer(choice);
  appendMessages(parentId ?? ROOT_ID, [prompt, answer]);
  await runTurn(chat, {
    ...choice,
    kind: "edit",
    attachments,
    childId: answer.id,
    content,
    messageId: prompt.id,
    parentId: parentId ?? ROOT_ID,
  });
}
