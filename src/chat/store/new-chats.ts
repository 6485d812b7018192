import { getTextFromParts } from "../parts/message-part";
import { splitChatRefs } from "../refs/chat-refs";
import { loadDraft, storeDraft, useDrafts } from "./drafts";
import { loadUnsaved } from "./unsaved-exchanges";

/**
 * The id of a new chat in which the user has left something. The next new chat continues it, because no list shows it.
 * Of several this is the one that was left first, so that each comes back in turn.
 */
export const findUnsentChat = (isAnswering: (chatId: string) => boolean, projectId?: string): string | undefined =>
  Object.entries(useDrafts.getState().drafts).find(
    ([chatId, draft]) => draft?.newChat && draft.newChat.projectId === projectId && !isAnswering(chatId),
  )?.[0];

/**
 * Copies what is unsent in a new chat, its unanswered prompts included, into the composer of another, as one text with
 * all attachments.
 */
export function copyUnsent(chatId: string, toChatId: string): void {
  const draft = loadDraft(chatId);
  const prompts = loadUnsaved(chatId).local.map(({ prompt }) => prompt);
  if (!draft) return;
  const texts = prompts.map(({ parts }) => splitChatRefs(getTextFromParts(parts)));
  storeDraft(toChatId, {
    ...draft,
    text: [...texts.map((sent) => sent.text), draft.text].filter(Boolean).join("\n\n"),
    attachments: [...prompts.flatMap((prompt) => prompt.attachments ?? []), ...draft.attachments],
    chatRef: draft.chatRef ?? texts.flatMap(({ refs }) => refs)[0],
  });
}
