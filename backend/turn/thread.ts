/*
 * Stores prompts and answers as a tree of messages. storeTurn creates the chat if there is none
 * under the id, adds the prompt with an empty answer below it, and returns that answer for the
 * caller to fill in place. addMessage keeps both directions of the tree in step, the parentId of a
 * message and the childrenId of its parent.
 */
import type { HistoryMessage, ThreadRequest } from "../../src/api/generated/types.gen.ts";
import type { Chat, User, State } from "../state.ts";

/**
 * The parent of a prompt that names none. No message needs to exist under this id, as addMessage
 * then just skips the link.
 */
const ROOT_ID = "root";

export const withoutChatRefs = (text: string) => text.replace(/<chat-ref\b[^>]*>(<\/chat-ref>)?/gi, "").trim();

/**
 * Something must follow the opening, so a prompt of just "Hello!" keeps its word as the title.
 */
const POLITE_OPENING =
  /^(please|hey|hi|hello|zephal|can you|could you|would you|tell me( about)?|show me|help me( to)?|i want to|i need to)\b[,.:!\s]+(?=\S)/i;
const MAX_TITLE_WORDS = 7;
/** Words after which a shortened title would seem to break off. */
const DANGLING_WORDS = /([,:;]| (an?|and|at|by|for|from|in|of|on|or|that|the|to|with))+$/i;

/** Makes a title for a chat from its first prompt. */
export function titleOf(prompt: string): string {
  let subject = withoutChatRefs(prompt).replace(/^[^\p{L}\p{N}]+/u, "");
  // Openings may be stacked: "Hi, can you please explain tides?" loses three of them and becomes
  // "Explain tides".
  while (POLITE_OPENING.test(subject)) subject = subject.replace(POLITE_OPENING, "");
  const words = (subject.split(/[\n.?!]/)[0] ?? "").trim().split(/\s+/);
  // "Plan a weekend trip to Lisbon for two friends" is cut after "for", which is then dropped too.
  const title = words.slice(0, MAX_TITLE_WORDS).join(" ").replace(DANGLING_WORDS, "");
  return title ? title[0]!.toUpperCase() + title.slice(1, 60) : "New chat";
}

export function addMessage(chat: Chat, message: HistoryMessage) {
  chat.thread[message.id] = message;
  const parent = message.parentId && chat.thread[message.parentId];
  // The set keeps a child from being listed twice when its id is stored again.
  if (parent) parent.childrenId = [...new Set([...(parent.childrenId ?? []), message.id])];
}

/** Stores the prompt and a still empty answer in the chat, under the ids that the client chose. */
export function storeTurn(
  state: State,
  me: User,
  { chatId, message, attachments, metadata }: ThreadRequest,
): HistoryMessage {
  const now = Date.now();
  const chat: Chat = state.chats.get(chatId) ?? {
    id: chatId,
    ownerId: me.id,
    title: titleOf(message.content),
    updatedAt: now,
    thread: {},
    projectId: metadata.projectId,
  };
  state.chats.set(chatId, chat);
  chat.updatedAt = now;
  // A prompt already in the chat is left as it is, so a new childId gives it one more answer.
  if (!chat.thread[message.id]) {
    const parentId = message.parentId || ROOT_ID;
    addMessage(chat, {
      id: message.id,
      parentId,
      childrenId: [],
      role: "user",
      content: message.content,
      attachments,
      timestamp: now,
    });
  }
  const answer: HistoryMessage = {
    id: message.childId,
    parentId: message.id,
    childrenId: [],
    role: "assistant",
    contentV2: [],
    timestamp: now + 1,
  };
  addMessage(chat, answer);
  return answer;
}
