/*
 * Keeps lists of exchanges per chat on the device and restores them when a chat is opened. Stored
 * data passes through a schema that also accepts an older form, a bare prompt, and converts it to
 * an exchange. `keepExchanges` replaces the list of a chat, and `recallExchanges` returns it with
 * everything that was under way marked as failed.
 */
import * as v from "valibot";

import type { ChatAttachment } from "@/api/attachments";
import { t } from "@/i18n";
import { accountStore } from "@/utils/stores";

import { isPreviewAttachment } from "../staged/local-previews";
import type { Exchange } from "../tree/exchanges";

const isObject = (value: unknown) => Object(value) === value;
const MessageSchema = v.looseObject({ id: v.string(), parts: v.array(v.custom(isObject)) });
const ExchangeSchema = v.looseObject({
  delivery: v.string(),
  prompt: MessageSchema,
  answer: MessageSchema,
  after: v.string(),
  replaces: v.array(v.string()),
});

/** What a prompt was kept as before its whole exchange was. */
const OldPromptSchema = v.object({
  id: v.string(),
  parentId: v.string(),
  writtenAfter: v.string(),
  content: v.string(),
  attachments: v.array(v.custom<ChatAttachment>(isObject)),
  timestamp: v.number(),
  answerId: v.string(),
  error: v.optional(v.object({ message: v.string(), type: v.optional(v.string()) })),
});

/**
 * Builds the answer from `answerId`, as the old form had no answer. Without an error the prompt
 * becomes "sent", which `recallExchanges` then treats as interrupted: it ends as "unsent" with the
 * offline error. Empty content gives no parts instead of an empty text part.
 */
function fromOldPrompt(old: v.InferOutput<typeof OldPromptSchema>): Exchange {
  const { id, parentId, writtenAfter, content, attachments, timestamp, answerId, error } = old;
  const parts = content ? [{ type: "text" as const, text: content }] : [];
  return {
    delivery: error ? "unsent" : "sent",
    prompt: { id, parentId, role: "user", status: "SUCCESS", timestamp, parts, attachments },
    answer: { id: answerId, parentId: id, role: "assistant", status: "ERROR", timestamp, parts: [], error },
    after: writtenAfter,
    replaces: [],
  };
}

/**
 * An old prompt has no `delivery`, so it fails the first option and is converted by the second. An
 * entry that fits neither makes the whole list of its chat fall back to an empty one.
 */
const KeptSchema = v.union([
  v.custom<Exchange>((value) => v.is(ExchangeSchema, value)),
  v.pipe(OldPromptSchema, v.transform(fromOldPrompt)),
]);

/** The exchanges of each stored chat that the service doesn't hold whole, or doesn't show. */
export const useWaitingPrompts = accountStore<{ waiting: Record<string, readonly Exchange[]> }>()(
  () => ({ waiting: {} }),
  {
    name: "waiting-prompts",
    isUnsent: true,
    kept: { waiting: v.record(v.string(), v.fallback(v.array(KeptSchema), [])) },
  },
);

export function keepExchanges(chatId: string, exchanges: readonly Exchange[]): void {
  const { [chatId]: before = [], ...others } = useWaitingPrompts.getState().waiting;
  // Compares the exchanges by identity and in order, so that an unchanged list causes no write. A
  // changed exchange must be a new object to be noticed.
  const isSame = before.length === exchanges.length && before.every((exchange, index) => exchange === exchanges[index]);
  // An empty list removes the key of the chat, so finished chats don't pile up.
  if (!isSame)
    useWaitingPrompts.setState({ waiting: exchanges.length > 0 ? { ...others, [chatId]: exchanges } : others });
}

/** Those of a chat that is opened anew. Whatever was under way has ended with the app. */
export const recallExchanges = (chatId: string): Exchange[] =>
  (useWaitingPrompts.getState().waiting[chatId] ?? []).map((exchange) => {
    const { delivery, prompt, answer } = exchange;
    // A prompt that still has a preview attachment gets the missing-attachment error even if its
    // exchange was over, and that error wins over the offline one.
    const isMissing = prompt.attachments?.some(isPreviewAttachment);
    const isOver = delivery !== "waiting" && delivery !== "sent" && delivery !== "answering";
    if (isOver && !isMissing) return exchange;
    const error = { message: t(isMissing ? "composer.attachmentMissing" : "errors.offline") };
    // "answering" becomes "cut", while "waiting" and "sent" become "unsent". An exchange that was
    // over keeps its delivery and only has its answer marked as failed. The stored list isn't
    // changed here, as the result holds new objects.
    return {
      ...exchange,
      delivery: delivery === "answering" ? "cut" : isOver ? delivery : "unsent",
      answer: { ...answer, status: "ERROR", error },
    };
  });
