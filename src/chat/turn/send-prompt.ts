import type { ChatAttachment } from "@/api/attachments";
import { UserFacingError } from "@/api/errors";
import { t } from "@/i18n";
import { currentModelChoice, type ModelChoice } from "@/models/catalogue";
import { randomUUID } from "@/platform/device/random-uuid";
import { hapticFail, hapticTap } from "@/utils/haptics";

import { serializeChatRef } from "../refs/chat-refs";
import { attachmentsOf } from "../staged/staged-items";
import { isGenerating } from "../store/chat-store";
import { useCurrentChat } from "../store/current-chat";
import type { Conversation } from "../tree/conversation";
import { addPrompt, replacePrompt, tryAgain, type NewExchange } from "../tree/exchanges";
import { ROOT_ID, type ThreadMessage } from "../tree/message-tree";
import type { ChatSession } from "./chat-session";
import { refreshBeforePrompt } from "./refresh-chat";
import { refusalOf, runTurn, type TurnRequest } from "./run-turn";

const newMessage = (role: "user" | "assistant") => ({
  id: randomUUID(),
  parentId: ROOT_ID,
  role,
  timestamp: Date.now(),
  parts: [],
});

/** The empty answer that is shown until the first part arrives. */
const newAnswer = ({ model, mediaModel, isMagic }: ModelChoice): ThreadMessage => ({
  ...newMessage("assistant"),
  status: "LOADING",
  modelId: model,
  mediaModelId: mediaModel?.id,
  isMagic,
});

const newExchange = (choice: ModelChoice, content: string, attachments: ChatAttachment[]): NewExchange => ({
  prompt: {
    ...newMessage("user"),
    status: "SUCCESS",
    parts: content ? [{ type: "text", text: content }] : [],
    attachments,
  },
  answer: newAnswer(choice),
});

/** Changes the chat and starts the turn for it. */
async function startTurn(
  chat: ChatSession,
  request: TurnRequest,
  change: (conversation: Conversation) => Conversation,
): Promise<void> {
  refreshBeforePrompt(chat);
  chat.chatStore.getState().change(change);
  await runTurn(chat, request);
}

/** Sends the composer's content, if that is possible now. */
export async function sendPrompt(chat: ChatSession): Promise<void> {
  const { input, isThreadLoading, messages, setError, setInput } = chat.chatStore.getState();
  const { chatRef, takeAll, ...staged } = chat.staged.getState();
  const text = input.trim();
  const attachments = attachmentsOf(staged);
  const choice = currentModelChoice(chat.queryClient);
  if ((!text && attachments.length === 0) || isGenerating(chat.chatStore.getState()) || isThreadLoading || !choice)
    return;
  if (chatRef && !text) return setError(new UserFacingError(t("composer.chatRefNeedsMessage")));
  const refusal = refusalOf(choice, attachments);
  if (refusal) {
    hapticFail();
    return setError(refusal);
  }

  hapticTap();
  if (messages.length === 0) chat.glow.setState(({ seq }) => ({ seq: seq + 1, sustain: true }));
  useCurrentChat.getState().setChatId(chat.chatId);
  takeAll();
  setInput("");
  chat.composerLayout.getState().reset();
  const content = chatRef ? `${serializeChatRef(chatRef)} ${text}` : text;
  const exchange = newExchange(choice, content, attachments);
  await startTurn(chat, { ...choice, kind: "send", answerId: exchange.answer.id }, (conversation) =>
    addPrompt(conversation, exchange),
  );
}

/** Sends an edited prompt, which replaces the old one. */
export async function editPrompt(
  chat: ChatSession,
  edited: ThreadMessage,
  content: string,
  attachments: ChatAttachment[],
): Promise<void> {
  const choice = currentModelChoice(chat.queryClient);
  if (isGenerating(chat.chatStore.getState()) || !choice) return;
  const exchange = newExchange(choice, content, attachments);
  await startTurn(chat, { ...choice, kind: "edit", answerId: exchange.answer.id }, (conversation) =>
    replacePrompt(conversation, edited.id, exchange),
  );
}

/** Generates a new answer for the same prompt. */
export async function regenerateAnswer(chat: ChatSession, { parentId }: ThreadMessage): Promise<void> {
  const { messages } = chat.chatStore.getState();
  const choice = currentModelChoice(chat.queryClient);
  const prompt = messages.find(({ id }) => id === parentId);
  if (isGenerating({ messages }) || !choice || prompt?.role !== "user") return;
  const answer = newAnswer(choice);
  await startTurn(chat, { ...choice, kind: "regenerate", answerId: answer.id }, (conversation) =>
    tryAgain(conversation, prompt.id, answer),
  );
}
