import { randomUUID } from "@/platform/device/random-uuid";

import type { MessagePart } from "../parts/message-part";
import {
  entriesOf,
  findExchange,
  idOf,
  isInChain,
  isLatest,
  parentBehind,
  type Conversation,
  type Exchange,
} from "./conversation";
import { hasContent, ROOT_ID, type MessageError, type ThreadMessage } from "./message-tree";

/** The messages of a new exchange. */
export type NewExchange = Pick<Exchange, "prompt" | "answer">;

/** How a request has ended, and what to say if it failed or brought nothing to show. */
export type TurnResult = { kind: "answered" | "stopped" | "failed"; error: MessageError };

/** Puts an exchange at the end or, for an edit, above the prompt whose place it is to take. */
export function placeExchange(conversation: Conversation, exchange: Exchange): Conversation {
  const { prompt, answer, after, until } = exchange;
  const others = conversation.local.filter((other) => other.prompt.id !== prompt.id);
  const all = { ...conversation, local: [...others, exchange] };
  const entries = entriesOf(all).filter((entry) => idOf(entry) !== prompt.id);
  const behind = entries.findIndex((entry) => idOf(entry) === after) + 1;
  const hasPlace = until !== undefined && (behind > 0 || after === ROOT_ID);
  const endIndex = hasPlace ? behind : entries.length;
  const placed: Exchange = {
    ...exchange,
    prompt: { ...prompt, parentId: parentBehind(conversation, entries.slice(0, endIndex)) },
    answer: { ...answer, parentId: prompt.id },
    after: idOf(entries[endIndex - 1]),
    until: endIndex < entries.length ? idOf(entries.at(-1)) : undefined,
  };
  return { ...conversation, local: [...others, placed] };
}

/** Takes a prompt out of sight. What stood behind it stands behind the one before. */
function withdraw(conversation: Conversation, promptId: string): Conversation {
  const entries = entriesOf(conversation);
  const before = idOf(entries[entries.findIndex((entry) => idOf(entry) === promptId) - 1]);
  const others = conversation.local.filter(({ prompt }) => prompt.id !== promptId);
  return {
    ...conversation,
    local: others.map((other) => (other.after === promptId ? { ...other, after: before } : other)),
    withdrawn: [...conversation.withdrawn, promptId],
  };
}

/** Moves a prompt. It gets another id, since the server may have it, and never moves what it has. */
export function moveExchange(conversation: Conversation, exchange: Exchange): Conversation {
  const { prompt } = exchange;
  return placeExchange(withdraw(conversation, prompt.id), { ...exchange, prompt: { ...prompt, id: randomUUID() } });
}

/** Adds a prompt at the end of the chat. */
export const addPrompt = (conversation: Conversation, added: NewExchange): Conversation =>
  placeExchange(conversation, { ...added, delivery: "waiting", after: ROOT_ID });

/** Has a prompt take the place of another and of all below it, once it is answered. One that failed is just replaced. */
export function replacePrompt(conversation: Conversation, promptId: string, added: NewExchange): Conversation {
  const entries = entriesOf(conversation);
  const exchange = { ...added, delivery: "waiting" as const };
  const replaced = findExchange(conversation, promptId);
  if (replaced && !isInChain(replaced)) {
    const { after } = replaced;
    const until = isLatest(conversation, entries, promptId) ? replaced.until : undefined;
    return placeExchange(withdraw(conversation, promptId), { ...exchange, after, until });
  }
  const before = entries[entries.findIndex((entry) => idOf(entry) === promptId) - 1];
  return placeExchange(conversation, { ...exchange, after: idOf(before), until: idOf(entries.at(-1)) });
}

/** Has a prompt answered once more: the latest where it stands, an earlier one at the end. */
export function tryAgain(conversation: Conversation, promptId: string, answer: ThreadMessage): Conversation {
  const entries = entriesOf(conversation);
  const index = entries.findIndex((entry) => idOf(entry) === promptId);
  const entry = entries[index];
  if (!entry) return conversation;
  const known = findExchange(conversation, promptId);
  const before = known?.answer ?? entry.at(-1)!;
  const exchange: Exchange = {
    after: idOf(entries[index - 1]),
    ...known,
    delivery: "waiting",
    prompt: entry[0],
    answer: { ...answer, parentId: promptId },
    earlier: hasContent(before) ? before : known?.earlier,
  };
  if (!isLatest(conversation, entries, promptId)) return moveExchange(conversation, { ...exchange, until: undefined });
  const others = conversation.local.filter((other) => other !== known);
  return { ...conversation, local: [...others, exchange] };
}

/** The request goes out. By now the messages of others are known, and the prompt follows them. */
export function markSent(conversation: Conversation, answerId: string): Conversation {
  const exchange = conversation.local.find(({ answer }) => answer.id === answerId);
  if (exchange?.delivery !== "waiting") return conversation;
  const sent: Exchange = { ...exchange, delivery: "sent" };
  const placed = placeExchange(conversation, sent);
  const isSamePlace = placed.local.at(-1)?.prompt.parentId === exchange.prompt.parentId;
  return isSamePlace ? placed : moveExchange(conversation, sent);
}

/** The request is over. A stopped answer counts, too, if it has brought anything. */
export function endExchange(
  conversation: Conversation,
  answerId: string,
  parts: MessagePart[],
  { kind, error }: TurnResult,
): Conversation {
  const exchange = conversation.local.find(({ answer }) => answer.id === answerId);
  if (!exchange) return conversation;
  const answer: ThreadMessage = { ...exchange.answer, parts, status: "SUCCESS" };
  if (kind !== "failed" && hasContent(answer)) {
    return acceptAnswer(conversation, { ...exchange, answer, earlier: undefined });
  }
  const ended: Exchange = {
    ...exchange,
    delivery: kind === "stopped" ? "stopped" : "aside",
    answer: { ...answer, error, status: "ERROR" },
  };
  return { ...conversation, local: conversation.local.map((other) => (other === exchange ? ended : other)) };
}

/** Has an answered exchange take the place of all below it. */
export function acceptAnswer(conversation: Conversation, exchange: Exchange): Conversation {
  const { prompt } = exchange;
  const entries = entriesOf(conversation);
  const below = new Set(entries.slice(entries.findIndex((entry) => idOf(entry) === prompt.id) + 1).map(idOf));
  const gone = conversation.local.filter((other) => below.has(other.prompt.id) && other.delivery !== "saved");
  const others = conversation.local.filter((other) => other.prompt.id !== prompt.id && !gone.includes(other));
  // Something has been said since, so no earlier edit may take the place of what is below it.
  const settled = others.map((other) => (other.until === undefined ? other : { ...other, until: ROOT_ID }));
  return {
    ...conversation,
    local: [...settled, { ...exchange, delivery: "answered", until: undefined }],
    withdrawn: [...conversation.withdrawn, ...gone.map((other) => other.prompt.id)],
  };
}
