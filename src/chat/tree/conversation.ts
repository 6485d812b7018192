import type { ChatAttachment } from "@/api/attachments";

import { isPreviewAttachment } from "../staged/local-previews";
import {
  buildThread,
  hasContent,
  isAnswering,
  newestOf,
  nodesOf,
  ROOT_ID,
  type MessageTree,
  type ThreadMessage,
} from "./message-tree";

/** How far a prompt has got. */
export type Delivery =
  /** Not sent yet: its uploads, or new messages from the server, are still loading. */
  | "waiting"
  /** The request is running. */
  | "sent"
  /** There is an answer, which is complete or was stopped by the user. */
  | "answered"
  /** The server has the whole exchange, so its copy of the chat decides whether the exchange is still shown. */
  | "saved"
  /** It failed, or was answered after another prompt had been sent. It is shown, but later prompts don't follow it. */
  | "detached"
  /** Another device has continued the chat from an earlier message. It is shown, but later prompts don't follow it. */
  | "overtaken"
  /** The user stopped it before there was an answer. Later prompts follow it only if the server has it. */
  | "stopped";

/** A prompt that was sent on this device, with its latest answer. */
export type Exchange = {
  delivery: Delivery;
  /** Its `parentId` is the answer that it follows in the server's tree. */
  prompt: ThreadMessage;
  answer: ThreadMessage;
  /** The answer before the user tried again. It is shown until the new one has content. */
  previousAnswer?: ThreadMessage;
  /** The id of the prompt below which it is shown, or `ROOT_ID`. */
  after: string;
  /**
   * For an edited prompt: the id of the last prompt below it. Once the edited one is answered, it replaces all prompts
   * up to that one, unless another prompt has followed in the meantime.
   */
  replacesUpTo?: string;
};

/** All messages of a chat, from which `joinThread` computes those that are shown. */
export type Conversation = {
  /** The messages as the server last returned them. */
  saved: MessageTree;
  /** The exchanges of this device, in the order in which they were sent. */
  local: readonly Exchange[];
  /** The ids of replaced prompts. The server may still receive them, but then they must not be shown again. */
  withdrawn: readonly string[];
};

/** A prompt with its answers, as they are shown. */
export type Entry = [prompt: ThreadMessage, ...answers: ThreadMessage[]];

/** The id of an entry's prompt, or `ROOT_ID` if there is no entry. */
export const promptIdOf = (entry: Entry | undefined) => entry?.[0].id ?? ROOT_ID;

export const indexOfPrompt = (entries: readonly Entry[], promptId: string | undefined): number =>
  entries.findIndex((entry) => promptIdOf(entry) === promptId);

export const findExchange = ({ local }: Pick<Conversation, "local">, promptId: string) =>
  local.find(({ prompt }) => prompt.id === promptId);

const isPending = ({ delivery }: Exchange) => delivery === "waiting" || delivery === "sent";

/**
 * The chain of a chat are the messages of which each follows the one before. Failed and stopped exchanges are shown
 * among them, but don't belong to the chain.
 */
export const isInChain = ({ delivery }: Exchange) => delivery === "answered" || delivery === "saved";

/** The ids of prompts that the server may have, but which no later prompt follows. */
export function idsOutsideChain({ local, withdrawn }: Conversation): ReadonlySet<string> {
  const outside = local.filter((exchange) => !isInChain(exchange));
  return new Set([...withdrawn, ...outside.map(({ prompt }) => prompt.id)]);
}

/** The chain up to the latest answer. */
function chainOf(conversation: Conversation): ThreadMessage[] {
  const { saved, local } = conversation;
  const branch = buildThread(saved, idsOutsideChain(conversation));
  const indices = new Map(branch.map(({ id }, index) => [id, index]));
  const last = local.findLast(({ delivery }) => delivery === "answered");
  if (!last || indices.has(last.prompt.id)) return branch;

  const localMessages = new Map(
    local.flatMap(({ prompt, answer }) => [prompt, answer]).map((message) => [message.id, message]),
  );
  const chain: ThreadMessage[] = [];
  let message: ThreadMessage | undefined = last.answer;
  while (message && message.id !== ROOT_ID && !indices.has(message.id)) {
    chain.unshift(message);
    const parentId: string = message.parentId ?? ROOT_ID;
    message = localMessages.get(parentId) ?? saved.get(parentId);
  }
  // The server's copy is so old that it lacks messages between its last one and these.
  if (!message) return [...branch, ...chain];
  return [...branch.slice(0, (indices.get(message.id) ?? -1) + 1), ...chain];
}

function groupByPrompt(thread: readonly ThreadMessage[]): Entry[] {
  const entries: Entry[] = [];
  for (const message of thread) {
    const last = entries.at(-1);
    if (last && message.role !== "user") last.push(message);
    else entries.push([message]);
  }
  return entries;
}

function toEntry({ prompt, answer, previousAnswer }: Exchange): Entry {
  const isNew = !previousAnswer || isAnswering(answer) || hasContent(answer);
  return [prompt, isNew ? answer : { ...answer, parts: previousAnswer.parts }];
}

/** The chain, and between its entries the exchanges outside of it, each below the prompt after which it was written. */
export function entriesOf(conversation: Conversation): Entry[] {
  const { local, withdrawn } = conversation;
  const chain = groupByPrompt(chainOf(conversation)).filter((entry) => !withdrawn.includes(promptIdOf(entry)));
  const chainIds = new Set(chain.map(promptIdOf));
  const outside = local.filter((exchange) => !isInChain(exchange) && !chainIds.has(exchange.prompt.id));
  const entriesBelow = (promptId: string): Entry[] =>
    outside
      .filter(({ after }) => after === promptId)
      .flatMap((exchange) => [toEntry(exchange), ...entriesBelow(exchange.prompt.id)]);

  const entries = chain.flatMap((entry) => {
    const exchange = findExchange(conversation, promptIdOf(entry));
    return [exchange ? toEntry(exchange) : entry, ...entriesBelow(promptIdOf(entry))];
  });
  const placed = [...entriesBelow(ROOT_ID), ...entries];
  const ids = new Set(placed.map(promptIdOf));
  return [...placed, ...outside.filter(({ prompt }) => !ids.has(prompt.id)).map(toEntry)];
}

/** The messages that are shown. While an edited prompt is being answered, those below it are hidden. */
export function joinThread(conversation: Conversation): ThreadMessage[] {
  const entries = entriesOf(conversation);
  const pending = conversation.local.find(isPending);
  const end = indexOfPrompt(entries, pending?.prompt.id) + 1;
  return entries.slice(0, end || undefined).flat();
}

/** The `parentId` for a prompt that is shown below these entries. */
export function parentIdBelow(conversation: Conversation, entries: readonly Entry[]): string {
  const { saved } = conversation;
  for (const entry of entries.toReversed()) {
    const [{ id }, ...answers] = entry;
    const exchange = findExchange(conversation, id);
    if (!exchange) return entry.at(-1)!.id;
    if (isInChain(exchange)) return exchange.answer.id;
    // An edited prompt that failed has replaced nothing, so no prompt follows it.
    if (exchange.replacesUpTo !== undefined || exchange.delivery === "overtaken") continue;
    if (!exchange.answer.error) return exchange.answer.id;
    const known = saved.get(id);
    if (exchange.delivery === "stopped" && known && !answers.some(hasContent)) {
      return newestOf(nodesOf(saved, known.childrenId))?.id ?? id;
    }
  }
  return ROOT_ID;
}

/** Whether no other prompt was sent after this one, so that it can be answered again in its place. */
export function isLatest({ local }: Conversation, entries: readonly Entry[], promptId: string): boolean {
  const last = promptIdOf(entries.at(-1));
  const { prompt, delivery, replacesUpTo } = local.at(-1) ?? {};
  return promptId === last || (promptId === prompt?.id && delivery === "detached" && replacesUpTo === last);
}

/** The attachments of all prompts, shown or not. Without those of failed prompts that were never uploaded. */
export function attachmentsIn({ saved, local }: Pick<Conversation, "saved" | "local">): ChatAttachment[] {
  const others = [...saved.values()].filter(({ id, role }) => role === "user" && !findExchange({ local }, id));
  const localMessages = local.flatMap((exchange) => {
    const { attachments = [] } = exchange.prompt;
    return isPending(exchange) ? attachments : attachments.filter((attachment) => !isPreviewAttachment(attachment));
  });
  return [...others.flatMap(({ attachments = [] }) => attachments), ...localMessages];
}
