import * as v from "valibot";

import type { ChatAttachment } from "@/api/attachments";
import { t } from "@/i18n";
import { accountStore } from "@/utils/stores";

import { getTextFromParts } from "../parts/message-part";
import { newestBranch, rootNode, type MessageNode, type MessageTree } from "../tree/message-tree";

const WaitingPromptSchema = v.object({
  id: v.string(),
  parentId: v.string(),
  writtenAfter: v.string(),
  content: v.string(),
  attachments: v.array(v.custom<ChatAttachment>((value) => Object(value) === value)),
  timestamp: v.number(),
  answerId: v.string(),
  /** Why it has no whole answer; missing while one is under way. */
  error: v.optional(v.object({ message: v.string(), type: v.optional(v.string()) })),
});

/** A prompt without a whole answer, as the device remembers it. */
export type WaitingPrompt = v.InferOutput<typeof WaitingPromptSchema>;

/**
 * The prompts of each stored chat that still wait for a whole answer. The service may never have received them, or may
 * take what it has of an answer for all of it.
 */
export const useWaitingPrompts = accountStore<{ waiting: Record<string, WaitingPrompt[]> }>()(() => ({ waiting: {} }), {
  name: "waiting-prompts",
  kept: { waiting: v.record(v.string(), v.fallback(v.array(WaitingPromptSchema), [])) },
});

export function keepWaitingPrompts(chatId: string, prompts: WaitingPrompt[]): void {
  const { [chatId]: before = [], ...others } = useWaitingPrompts.getState().waiting;
  if (JSON.stringify(before) === JSON.stringify(prompts)) return;
  useWaitingPrompts.setState({ waiting: prompts.length > 0 ? { ...others, [chatId]: prompts } : others });
}

export function findWaitingPrompts(tree: MessageTree): WaitingPrompt[] {
  const branch = new Set(newestBranch(tree).map(({ id }) => id));
  return [...tree.values()].flatMap((prompt) => {
    const { id, parentId, writtenAfter, parts, attachments = [], timestamp } = prompt;
    const answer = tree.get(prompt.childrenId.at(-1) ?? "");
    if (writtenAfter === undefined || !parentId || !answer) return [];
    if (branch.has(answer.id) && answer.status === "SUCCESS") return [];
    const content = getTextFromParts(parts);
    // A file of this device that hasn't been uploaded may be gone after a restart.
    const uploaded = attachments.filter(({ gcsId }) => gcsId !== "");
    if (!content && uploaded.length === 0) return [];
    return {
      id,
      parentId,
      writtenAfter,
      content,
      attachments: uploaded,
      timestamp,
      answerId: answer.id,
      error: answer.error,
    };
  });
}

/** The remembered prompts of a chat as messages, to be merged with what the service has stored. */
export function recallWaitingPrompts(chatId: string): MessageTree {
  const prompts = useWaitingPrompts.getState().waiting[chatId] ?? [];
  const root = rootNode();
  const nodes = prompts.flatMap((prompt): MessageNode[] => {
    const { id, parentId, writtenAfter, content, attachments, timestamp, answerId } = prompt;
    const error = prompt.error ?? { message: t("errors.offline") };
    const common = { timestamp, isUnsent: true };
    return [
      {
        ...common,
        id,
        parentId,
        childrenId: [answerId],
        role: "user",
        status: "SUCCESS",
        parts: content ? [{ type: "text", text: content }] : [],
        attachments,
        writtenAfter,
      },
      { ...common, id: answerId, parentId: id, childrenId: [], role: "assistant", status: "ERROR", parts: [], error },
    ];
  });
  return new Map([root, ...nodes].map((node) => [node.id, node]));
}
