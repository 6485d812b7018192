import type { ChatAttachment } from "@/api/attachments";
import { UserFacingError } from "@/api/errors";
import { t } from "@/i18n";
import { currentModelChoice, type ModelChoice } from "@/models/catalogue";
import { randomUUID } from "@/platform/random-uuid";
import { hapticTap } from "@/utils/haptics";

import { getTextFromParts } from "../parts/message-part";
import { serializeChatRef } from "../refs/chat-refs";
import { useCurrentChat } from "../store/current-chat";
import {
  removeMessages,
  replyParentId,
  ROOT_ID,
  updateNode,
  type NewMessage,
  type ThreadMessage,
} from "../tree/message-tree";
import type { ChatSession } from "./chat-session";
import { runTurn } from "./run-turn";
import { previewAttachment } from "./settle-attachments";

type Words = { content: string; attachments: ChatAttachment[]; isSecondTry?: boolean };

/** A prompt on its way, and the answer that is still to come. */
function newExchange(
  { model, mediaModel, isMagic }: ModelChoice,
  { content, attachments, isSecondTry, parentId }: Words & { parentId: string },
): { prompt: NewMessage; answer: NewMessage } {
  return {
    prompt: {
      id: randomUUID(),
      role: "user",
      status: "SUCCESS",
      attachments,
      isSecondTry,
      parts: content ? [{ type: "text", text: content }] : [],
      writtenAfter: parentId,
    },
    answer: {
      id: randomUUID(),
      role: "assistant",
      status: "LOADING",
      modelId: model,
      mediaModelId: mediaModel?.id,
      isMagic,
    },
  };
}

/** Has new words answered: at the end of the chat, or on a branch of their own. */
async function say(chat: ChatSession, choice: ModelChoice, words: Words, branchesFrom?: string): Promise<void> {
  const { messages, appendMessages } = chat.chatStore.getState();
  const parentId = branchesFrom ?? replyParentId(messages);
  const { prompt, answer } = newExchange(choice, { ...words, parentId });
  appendMessages(parentId, [prompt, answer]);
  await runTurn(chat, {
    ...choice,
    ...words,
    kind: branchesFrom === undefined ? "send" : "edit",
    childId: answer.id,
    messageId: prompt.id,
    parentId,
  });
}

/** Sends what the composer holds, if it can be sent now. */
export async function sendPrompt(chat: ChatSession): Promise<void> {
  const { input, isGenerating, isThreadLoading, messages, setError, setInput } = chat.chatStore.getState();
  const { images, files, chatRef, takeAll } = chat.staged.getState();
  const text = input.trim();
  const staged = [...images, ...files];
  const choice = currentModelChoice(chat.queryClient);
  if ((!text && staged.length === 0) || isGenerating || isThreadLoading || !choice) return;
  if (chatRef && !text) return setError(new UserFacingError(t("composer.chatRefNeedsMessage")));

  hapticTap();
  if (messages.length === 0) chat.glow.setState(({ seq }) => ({ seq: seq + 1, sustain: true }));
  useCurrentChat.getState().setChatId(chat.chatId);
  takeAll();
  setInput("");
  chat.composerLayout.getState().reset();
  const content = chatRef ? `${serializeChatRef(chatRef)} ${text}` : text;
  await say(chat, choice, { content, attachments: staged.map(previewAttachment) });
}

/** Sends a changed prompt on a branch of its own, beside the one it was. */
export async function editPrompt(chat: ChatSession, edited: ThreadMessage, content: string): Promise<void> {
  const { isGenerating, messages, changeTree } = chat.chatStore.getState();
  const choice = currentModelChoice(chat.queryClient);
  if (isGenerating || !choice) return;
  const words = { content, attachments: edited.attachments ?? [] };
  if (edited.isUnsent) return sendAgain(chat, choice, edited, words);
  // The new branch is to take the place of all that the service has received since.
  const replaced = messages.slice(messages.findIndex(({ id }) => id === edited.id)).filter(({ isUnsent }) => !isUnsent);
  changeTree((tree) =>
    replaced.reduce((next, { id }) => updateNode(next, id, (node) => ({ ...node, writtenAfter: undefined })), tree),
  );
  await say(chat, choice, words, edited.parentId ?? ROOT_ID);
}

/** Has a prompt answered once more, beside its earlier answers. */
export async function regenerateAnswer(chat: ChatSession, { parentId }: ThreadMessage): Promise<void> {
  const { tree, messages, isGenerating, appendMessages, updateMessage } = chat.chatStore.getState();
  const choice = currentModelChoice(chat.queryClient);
  const prompt = tree.get(parentId ?? "");
  if (isGenerating || !choice || prompt?.role !== "user") return;

  const words = { content: getTextFromParts(prompt.parts), attachments: prompt.attachments ?? [] };
  const isLast = messages.findLast(({ role }) => role === "user")?.id === prompt.id;
  // In its old place, a failed prompt would hide what has been said since.
  if (prompt.isUnsent || (prompt.writtenAfter !== undefined && !isLast)) return sendAgain(chat, choice, prompt, words);

  const { answer } = newExchange(choice, { ...words, parentId: prompt.id });
  const promptParentId = prompt.parentId ?? ROOT_ID;
  updateMessage(prompt.id, (message) => ({ ...message, writtenAfter: message.writtenAfter ?? promptParentId }));
  appendMessages(prompt.id, [answer]);
  await runTurn(chat, {
    ...choice,
    ...words,
    kind: "regenerate",
    childId: answer.id,
    messageId: prompt.id,
    parentId: promptParentId,
  });
}

/** A prompt that failed moves to the end of the chat. */
async function sendAgain(chat: ChatSession, choice: ModelChoice, prompt: ThreadMessage, words: Words): Promise<void> {
  const { messages, changeTree } = chat.chatStore.getState();
  const isSecondTry = messages.findLast(({ role }) => role === "user")?.id === prompt.id;
  changeTree((tree) => {
    const answers = tree.get(prompt.id)?.childrenId ?? [];
    if (prompt.isUnsent) return removeMessages(tree, [...answers, prompt.id]);
    return new Map(tree).set(prompt.id, { ...tree.get(prompt.id)!, writtenAfter: undefined });
  });
  await say(chat, choice, { ...words, isSecondTry });
}
