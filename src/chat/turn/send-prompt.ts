import type { ChatAttachment } from "@/api/attachments";
import { UserFacingError } from "@/api/errors";
import { t } from "@/i18n";
import { currentModelChoice, type ModelChoice } from "@/models/catalogue";
import { randomUUID } from "@/platform/random-uuid";
import { hapticTap } from "@/utils/haptics";

import { serializeChatRef } from "../refs/chat-refs";
import { previewAttachment } from "../staged/local-previews";
import { useCurrentChat } from "../store/current-chat";
import { edit, say, tryAgain, type Said, type Words } from "../tree/exchanges";
import { ROOT_ID, type ThreadMessage } from "../tree/message-tree";
import { askForNews } from "./catch-up";
import type { ChatSession } from "./chat-session";
import { runTurn, type TurnRequest } from "./run-turn";

const newMessage = (role: "user" | "assistant") => ({
  id: randomUUID(),
  parentId: ROOT_ID,
  role,
  timestamp: Date.now(),
  parts: [],
});

/** An answer that is still to come. */
const newAnswer = ({ model, mediaModel, isMagic }: ModelChoice): ThreadMessage => ({
  ...newMessage("assistant"),
  status: "LOADING",
  modelId: model,
  mediaModelId: mediaModel?.id,
  isMagic,
});

const newWords = (choice: ModelChoice, content: string, attachments: ChatAttachment[]): Words => ({
  prompt: {
    ...newMessage("user"),
    status: "SUCCESS",
    parts: content ? [{ type: "text", text: content }] : [],
    attachments,
  },
  answer: newAnswer(choice),
});

/** Puts an exchange into the chat, and has it answered. */
async function take(chat: ChatSession, request: TurnRequest, change: (said: Said) => Said): Promise<void> {
  askForNews(chat);
  chat.chatStore.getState().change(change);
  await runTurn(chat, request);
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
  const words = newWords(choice, content, staged.map(previewAttachment));
  await take(chat, { ...choice, kind: "send", answerId: words.answer.id }, (said) => say(said, words));
}

/** Sends a changed prompt in the place of the one it was. */
export async function editPrompt(chat: ChatSession, edited: ThreadMessage, content: string): Promise<void> {
  const choice = currentModelChoice(chat.queryClient);
  if (chat.chatStore.getState().isGenerating || !choice) return;
  const words = newWords(choice, content, edited.attachments ?? []);
  await take(chat, { ...choice, kind: "edit", answerId: words.answer.id }, (said) => edit(said, edited.id, words));
}

/** Has a prompt answered once more. */
export async function regenerateAnswer(chat: ChatSession, { parentId }: ThreadMessage): Promise<void> {
  const { messages, isGenerating } = chat.chatStore.getState();
  const choice = currentModelChoice(chat.queryClient);
  const prompt = messages.find(({ id }) => id === parentId);
  if (isGenerating || !choice || prompt?.role !== "user") return;
  const answer = newAnswer(choice);
  await take(chat, { ...choice, kind: "regenerate", answerId: answer.id }, (said) => tryAgain(said, prompt.id, answer));
}
