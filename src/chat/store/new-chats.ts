import * as v from "valibot";

import type { ChatAttachment } from "@/api/attachments";
import { ownValue } from "@/utils/own-value";
import { accountStore } from "@/utils/stores";

import { getTextFromParts } from "../parts/message-part";
import { splitChatRefs, type ChatRef } from "../refs/chat-refs";
import { attachmentsOf, type StagedItemsStore } from "../staged/staged-items";
import type { Conversation } from "../tree/conversation";

/** What the user has written in a chat that the server doesn't have yet. */
export type NewChat = {
  projectId?: string;
  text: string;
  attachments: ChatAttachment[];
  chatRef?: ChatRef;
  /** The ids of prompts that were sent but failed. The server may still receive them. */
  sent: string[];
};

const NewChatSchema = v.object({
  projectId: v.optional(v.string()),
  text: v.string(),
  attachments: v.array(v.custom<ChatAttachment>((value) => Object(value) === value)),
  chatRef: v.optional(v.object({ id: v.string(), label: v.string() })),
  sent: v.array(v.string()),
});

/** By chat id. */
const useNewChats = accountStore<{ chats: Record<string, NewChat | undefined> }>()(() => ({ chats: {} }), {
  name: "new-chats",
  isUnsent: true,
  kept: { chats: v.record(v.string(), v.fallback(v.optional(NewChatSchema), undefined)) },
});

export function storeNewChat(chatId: string, chat: NewChat | undefined): void {
  const { chats } = useNewChats.getState();
  const { [chatId]: _before, ...others } = chats;
  const isEmpty = !chat || (!chat.text && !chat.chatRef && chat.attachments.length === 0);
  if (ownValue(chats, chatId) || !isEmpty)
    useNewChats.setState({ chats: isEmpty ? others : { ...others, [chatId]: chat } });
}

export const loadNewChat = (chatId: string): NewChat | undefined => ownValue(useNewChats.getState().chats, chatId);

/**
 * The id of a new chat in which the user has left something unsent. The next new chat continues it, because no list
 * shows it. It keeps its id, because its uploads belong to that, and so does a prompt that reaches the server late.
 */
export const findUnsentChat = (isAnswering: (chatId: string) => boolean, projectId?: string): string | undefined =>
  Object.entries(useNewChats.getState().chats).findLast(
    ([chatId, chat]) => chat && chat.projectId === projectId && !isAnswering(chatId),
  )?.[0];

export type NewChatSource = { projectId?: string; staged: StagedItemsStore };

/** Joins everything in a new chat, failed prompts included, into the text and attachments of its next prompt. */
export function toNewChat(
  { local, withdrawn, input }: Pick<Conversation, "local" | "withdrawn"> & { input: string },
  { projectId, staged }: NewChatSource,
): NewChat {
  const prompts = local.map(({ prompt }) => prompt);
  const texts = prompts.map(({ parts }) => splitChatRefs(getTextFromParts(parts)));
  const { chatRef, ...items } = staged.getState();
  return {
    projectId,
    text: [...texts.map(({ text }) => text), input].filter(Boolean).join("\n\n"),
    attachments: [...prompts.flatMap(({ attachments = [] }) => attachments), ...attachmentsOf(items)],
    chatRef: chatRef ?? texts.flatMap(({ refs }) => refs)[0],
    sent: [...withdrawn, ...prompts.map(({ id }) => id)],
  };
}
