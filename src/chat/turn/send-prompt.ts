import { UserFacingError } from "@/api/errors";
import { t } from "@/i18n";
import { currentModelChoice, type ModelChoice } from "@/models/catalogue";
import { randomUUID } from "@/platform/random-uuid";
import { hapticTap } from "@/utils/haptics";

import { serializeChatRef } from "../refs/chat-refs";
import { useCurrentChat } from "../store/current-chat";
import { replyParentId, type NewMessage } from "../tree/message-tree";
import type { ChatSession } from "./chat-session";
import { runTurn } from "./run-turn";
import { previewAttachment } from "./settle-attachments";

/** An answer that is still to come. */
export const newAnswer = ({ model, mediaModel, isMagic }: ModelChoice): NewMessage => ({
  id: randomUUID(),
  role: "assistant",
  status: "LOADING",
  modelId: model,
  mediaModelId: mediaModel?.id,
  isMagic,
});

/** Sends what the composer holds, if it can be sent now. */
export async function sendPrompt(chat: ChatSession): Promise<void> {
  const { chatId, chatStore } = chat;
  const { input, isGenerating, isThreadLoading, messages, setError, setInput, appendMessages } = chatStore.getState();
  const { images, files, chatRef, removeImages, removeFiles, setChatRef } = chat.staged.getState();
  const text = input.trim();
  const staged = [...images, ...files];
  const choice = currentModelChoice(chat.queryClient);
  if ((!text && staged.length === 0) || isGenerating || isThreadLoading || !choice) return;
  if (chatRef && !text) return setError(new UserFacingError(t("composer.chatRefNeedsMessage")));

  hapticTap();
  if (messages.length === 0) chat.glow.setState(({ seq }) => ({ seq: seq + 1, sustain: true }));
  useCurrentChat.getState().setChatId(chatId);

  const content = chatRef ? `${serializeChatRef(chatRef)} ${text}` : text;
  const attachments = staged.map(previewAttachment);
  const prompt: NewMessage = {
    id: randomUUID(),
    role: "user",
    status: "SUCCESS",
    attachments,
    parts: content ? [{ type: "text", text: content }] : [],
  };
  const answer = newAnswer(choice);
  const parentId = replyParentId(messages);

  removeImages(new Set(images.map(({ id }) => id)));
  removeFiles(new Set(files.map(({ id }) => id)));
  setChatRef(null);
  // Before the messages come: the draft of a new chat is kept under another key than that of one with messages.
  setInput("");
  chat.composerLayout.getState().reset();
  appendMessages(parentId, [prompt, answer]);
  await runTurn(chat, {
    ...choice,
    kind: "send",
    attachments,
    childId: answer.id,
    content,
    messageId: prompt.id,
    parentId,
  });
}
