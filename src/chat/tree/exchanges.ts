import { randomUUID } from "@/platform/device/random-uuid";

import type { MessagePart } from "../parts/message-part";
import {
  entriesOf,
  findExchange,
  indexOfPrompt,
  promptIdOf,
  isInChain,
  isLatest,
  parentIdBelow,
  type Conversation,
  type Exchange,
} from "./conversation";
import { hasContent, ROOT_ID, type MessageError, type ThreadMessage } from "./message-tree";

/** The messages of a new exchange. */
export type NewExchange = Pick<Exchange, "prompt" | "answer">;

/** How a request has ended, with the error to show if there is no answer. */
export type TurnResult = { kind: "answered" | "stopped" | "failed"; error: MessageError };

/** Adds an exchange at the end of the chat, but an edited prompt above those that it is going to replace. */
export function placeExchange(conversation: Conversation, exchange: Exchange): Conversation {
  const { prompt, answer, after, replacesUpTo } = exchange;
  const others = conversation.local.filter((other) => other.prompt.id !== prompt.id);
  const all = { ...conversation, local: [...others, exchange] };
  const entries = entriesOf(all).filter((entry) => promptIdOf(entry) !== prompt.id);
  const indexBelow = indexOfPrompt(entries, after) + 1;
  const hasPlace = replacesUpTo !== undefined && (indexBelow > 0 || after === ROOT_ID);
  const endIndex = hasPlace ? indexBelow : entries.length;
  const placed: Exchange = {
    ...exchange,
    prompt: { ...prompt, parentId: parentIdBelow(conversation, entries.slice(0, endIndex)) },
    answer: { ...answer, parentId: prompt.id },
    after: promptIdOf(entries[endIndex - 1]),
    replacesUpTo: endIndex < entries.length ? promptIdOf(entries.at(-1)) : undefined,
  };
  return { ...conversation, local: [...others, placed] };
}

/** Removes a prompt from the chat. Exchanges that were shown below it move below the prompt before. */
function withdraw(conversation: Conversation, promptId: string): Conversation {
  const entries = entriesOf(conversation);
  const before = promptIdOf(entries[indexOfPrompt(entries, promptId) - 1]);
  const others = conversation.local.filter(({ prompt }) => prompt.id !== promptId);
  return {
    ...conversation,
    local: others.map((other) => (other.after === promptId ? { ...other, after: before } : other)),
    withdrawn: [...conversation.withdrawn, promptId],
  };
}

/** Moves an exchange. Its prompt gets a new id, because the server may already have it in its old place. */
export function moveExchange(conversation: Conversation, exchange: Exchange): Conversation {
  const { prompt } = exchange;
  return placeExchange(withdraw(conversation, prompt.id), { ...exchange, prompt: { ...prompt, id: randomUUID() } });
}

/** Adds a prompt at the end of the chat. */
export const addPrompt = (conversation: Conversation, added: NewExchange): Conversation =>
  placeExchange(conversation, { ...added, delivery: "waiting", after: ROOT_ID });

/** Adds an edited prompt. It replaces a failed prompt at once, others with all below them only when it is answered. */
export function replacePrompt(conversation: Conversation, promptId: string, added: NewExchange): Conversation {
  const entries = entriesOf(conversation);
  const exchange = { ...added, delivery: "waiting" as const };
  const replaced = findExchange(conversation, promptId);
  if (replaced && !isInChain(replaced)) {
    const { after } = replaced;
    const replacesUpTo = isLatest(conversation, entries, promptId) ? replaced.replacesUpTo : undefined;
    return placeExchange(withdraw(conversation, promptId), { ...exchange, after, replacesUpTo });
  }
  const before = entries[indexOfPrompt(entries, promptId) - 1];
  return placeExchange(conversation, {
    ...exchange,
    after: promptIdOf(before),
    replacesUpTo: promptIdOf(entries.at(-1)),
  });
}

/** Gives a prompt a new answer. The latest prompt stays in its place, an earlier one moves to the end of the chat. */
export function tryAgain(conversation: Conversation, promptId: string, answer: ThreadMessage): Conversation {
  const entries = entriesOf(conversation);
  const index = indexOfPrompt(entries, promptId);
  const entry = entries[index];
  if (!entry) return conversation;
  const known = findExchange(conversation, promptId);
  const before = known?.answer ?? entry.at(-1)!;
  const exchange: Exchange = {
    after: promptIdOf(entries[index - 1]),
    ...known,
    delivery: "waiting",
    prompt: entry[0],
    answer: { ...answer, parentId: promptId },
    previousAnswer: hasContent(before) ? before : known?.previousAnswer,
  };
  if (!isLatest(conversation, entries, promptId))
    return moveExchange(conversation, { ...exchange, replacesUpTo: undefined });
  const others = conversation.local.filter((other) => other !== known);
  return { ...conversation, local: [...others, exchange] };
}

/** Marks an exchange as sent. Messages of other devices were loaded before, so the prompt moves below them. */
export function markSent(conversation: Conversation, answerId: string): Conversation {
  const exchange = conversation.local.find(({ answer }) => answer.id === answerId);
  if (exchange?.delivery !== "waiting") return conversation;
  const sent: Exchange = { ...exchange, delivery: "sent" };
  const placed = placeExchange(conversation, sent);
  const isSamePlace = placed.local.at(-1)?.prompt.parentId === exchange.prompt.parentId;
  return isSamePlace ? placed : moveExchange(conversation, sent);
}

/** Ends an exchange when its request is over. A stopped answer counts as an answer if it has content. */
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
    return acceptAnswer(conversation, { ...exchange, answer, previousAnswer: undefined });
  }
  const ended: Exchange = {
    ...exchange,
    delivery: kind === "stopped" ? "stopped" : "detached",
    answer: { ...answer, error, status: "ERROR" },
  };
  return { ...conversation, local: conversation.local.map((other) => (other === exchange ? ended : other)) };
}

/** Marks an exchange as answered, so that it replaces all exchanges below it. */
export function acceptAnswer(conversation: Conversation, exchange: Exchange): Conversation {
  const { prompt } = exchange;
  const entries = entriesOf(conversation);
  const below = new Set(entries.slice(indexOfPrompt(entries, prompt.id) + 1).map(promptIdOf));
  const gone = conversation.local.filter((other) => below.has(other.prompt.id) && other.delivery !== "saved");
  const others = conversation.local.filter((other) => other.prompt.id !== prompt.id && !gone.includes(other));
  // Earlier edited prompts that get their answers only now must not replace this exchange.
  const settled = others.map((other) =>
    other.replacesUpTo === undefined ? other : { ...other, replacesUpTo: ROOT_ID },
  );
  return {
    ...conversation,
    local: [...settled, { ...exchange, delivery: "answered", replacesUpTo: undefined }],
    // Answered ones aren't withdrawn: another device may have continued them.
    withdrawn: [...conversation.withdrawn, ...gone.filter((other) => !isInChain(other)).map(({ prompt }) => prompt.id)],
  };
}
