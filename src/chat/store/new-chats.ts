import { getTextFromParts } from "../parts/message-part";
import { splitChatRefs } from "../refs/chat-refs";
import { loadDraft, storeDraft, useDrafts } from "./drafts";
import { loadUnsaved, NOTHING_UNSAVED, storeUnsaved } from "./unsaved-exchanges";

/**
 * The id of a new chat in which the user has left something. The next new chat continues it, because no list shows it.
 * It keeps its id, because its uploads belong to that, and so does a prompt that reaches the server late. Of several
 * this is the one that was left first, so that each comes back in turn.
 */
export const findUnsentChat = (isAnswering: (chatId: string) => boolean, projectId?: string): string | undefined =>
  Object.entries(useDrafts.getState().drafts).find(
    ([chatId, draft]) => draft?.newChat && draft.newChat.projectId === projectId && !isAnswering(chatId),
  )?.[0];

/** Puts the prompts of a new chat back into its composer, as one text with all their attachments. */
export function withdrawPrompts(chatId: string): void {
  const draft = loadDraft(chatId);
  const prompts = loadUnsaved(chatId).local.map(({ prompt }) => prompt);
  if (!draft?.newChat || prompts.length === 0) return;
  const texts = prompts.map(({ parts }) => splitChatRefs(getTextFromParts(parts)));
  const { text, attachments, chatRef, newChat } = draft;
  storeDraft(chatId, {
    ...draft,
    text: [...texts.map((sent) => sent.text), text].filter(Boolean).join("\n\n"),
    attachments: [...prompts.flatMap((prompt) => prompt.attachments ?? []), ...attachments],
    chatRef: chatRef ?? texts.flatMap(({ refs }) => refs)[0],
    newChat: { ...newChat, withdrawn: [...newChat.withdrawn, ...prompts.map(({ id }) => id)] },
  });
  storeUnsaved(chatId, NOTHING_UNSAVED);
}
