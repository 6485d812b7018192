import * as v from "valibot";

import type { ChatAttachment } from "@/api/attachments";
import { ownValue } from "@/utils/own-value";
import { accountStore } from "@/utils/stores";

import type { ChatRef } from "../refs/chat-refs";

/** The edit of a sent prompt. */
export type PromptEdit = {
  messageId: string;
  /** Undefined until the user changes the text. */
  text?: string;
  /** The remaining attachments. Undefined until the user removes one. */
  attachments?: ChatAttachment[];
};

/** What the user has written in a chat and not sent: the content of the composer, and an edit. */
export type Draft = {
  text: string;
  attachments: ChatAttachment[];
  chatRef?: ChatRef;
  editing?: PromptEdit;
  /** Only for a chat that the server doesn't have. See `continueUnsentChat`. */
  newChat?: { projectId?: string };
};

const AttachmentsSchema = v.array(v.custom<ChatAttachment>((value) => Object(value) === value));
const DraftSchema = v.object({
  text: v.string(),
  attachments: AttachmentsSchema,
  chatRef: v.optional(v.object({ id: v.string(), label: v.string() })),
  editing: v.optional(
    v.object({ messageId: v.string(), text: v.optional(v.string()), attachments: v.optional(AttachmentsSchema) }),
  ),
  newChat: v.optional(v.object({ projectId: v.optional(v.string()) })),
});

/** The draft of each chat, the latest at the end. Kept when the app is restarted. */
export const useDrafts = accountStore<{ drafts: Record<string, Draft | undefined> }>()(() => ({ drafts: {} }), {
  name: "drafts",
  isUnsent: true,
  kept: { drafts: v.record(v.string(), v.fallback(v.optional(DraftSchema), undefined)) },
});

export const loadDraft = (chatId: string): Draft | undefined => ownValue(useDrafts.getState().drafts, chatId);

export function storeDraft(chatId: string, draft: Draft | undefined): void {
  const { [chatId]: _before, ...others } = useDrafts.getState().drafts;
  if (draft || loadDraft(chatId)) useDrafts.setState({ drafts: draft ? { ...others, [chatId]: draft } : others });
}
