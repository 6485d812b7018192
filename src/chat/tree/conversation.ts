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

/** What has become of a prompt. */
export type Delivery =
  /** Its uploads, or the messages of others, are still loading. */
  | "waiting"
  /** The request is out. */
  | "sent"
  /** There is an answer, whole or stopped by the user. */
  | "answered"
  /** The server holds all of it, and decides whether it still shows. */
  | "saved"
  /** It failed, or was answered after something else had been said. It stays in sight, but nothing builds on it. */
  | "aside"
  /** The user stopped it before there was an answer. What follows builds on it if the server has the prompt. */
  | "stopped";

/** A prompt of this device with its latest answer. */
export type Exchange = {
  delivery: Delivery;
  /** Its parent is the answer that it follows for the server. */
  prompt: ThreadMessage;
  answer: ThreadMessage;
  /** What an earlier try has brought. It shows until there is a new answer. */
  earlier?: ThreadMessage;
  /** The prompt behind which it stands, or the root. */
  after: string;
  /** Of an edit: the last prompt below it. The edit may take their place until something follows that one. */
  until?: string;
};

/** All messages of a chat. What is shown is made of them, and never stored. */
export type Conversation = {
  /** As the server last gave them; never altered. */
  saved: MessageTree;
  /** The exchanges of this device, in the order in which they were sent. */
  local: readonly Exchange[];
  /** Prompts that others have replaced. The server may receive them late, and they must not come back. */
  withdrawn: readonly string[];
};

/** A prompt with its answers, as they stand in the thread. */
export type Entry = [prompt: ThreadMessage, ...answers: ThreadMessage[]];

/** The prompt of an entry; the root when there is none. */
export const idOf = (entry: Entry | undefined) => entry?.[0].id ?? ROOT_ID;

export const findExchange = ({ local }: Pick<Conversation, "local">, promptId: string) =>
  local.find(({ prompt }) => prompt.id === promptId);

const isPending = ({ delivery }: Exchange) => delivery === "waiting" || delivery === "sent";

/** Whether it is one of the messages of which each follows the one before. */
export const isInChain = ({ delivery }: Exchange) => delivery === "answered" || delivery === "saved";

/** The messages of which each follows the one before, up to the latest answer. */
function chainOf({ saved, local, withdrawn }: Conversation): ThreadMessage[] {
  const aside = local.filter((exchange) => !isInChain(exchange)).map(({ prompt }) => prompt.id);
  const branch = buildThread(saved, new Set([...withdrawn, ...aside]));
  const places = new Map(branch.map(({ id }, index) => [id, index]));
  const last = local.findLast(({ delivery }) => delivery === "answered");
  if (!last || places.has(last.prompt.id)) return branch;

  const own = new Map(local.flatMap(({ prompt, answer }) => [prompt, answer]).map((message) => [message.id, message]));
  const line: ThreadMessage[] = [];
  let message: ThreadMessage | undefined = last.answer;
  while (message && message.id !== ROOT_ID && !places.has(message.id)) {
    line.unshift(message);
    const parentId: string = message.parentId ?? ROOT_ID;
    message = own.get(parentId) ?? saved.get(parentId);
  }
  // An older copy of the chat lacks its latest messages.
  if (!message) return [...branch, ...line];
  return [...branch.slice(0, (places.get(message.id) ?? -1) + 1), ...line];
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

function toEntry({ prompt, answer, earlier }: Exchange): Entry {
  const isNew = !earlier || isAnswering(answer) || hasContent(answer);
  return [prompt, isNew ? answer : { ...answer, parts: earlier.parts }];
}

/** The line, and in it what stands aside, each behind the prompt that it was written after. */
export function entriesOf(conversation: Conversation): Entry[] {
  const { local, withdrawn } = conversation;
  const line = groupByPrompt(chainOf(conversation)).filter((entry) => !withdrawn.includes(idOf(entry)));
  const inLine = new Set(line.map(idOf));
  const aside = local.filter((exchange) => !isInChain(exchange) && !inLine.has(exchange.prompt.id));
  const behind = (promptId: string): Entry[] =>
    aside
      .filter(({ after }) => after === promptId)
      .flatMap((exchange) => [toEntry(exchange), ...behind(exchange.prompt.id)]);

  const entries = line.flatMap((entry) => {
    const exchange = findExchange(conversation, idOf(entry));
    return [exchange ? toEntry(exchange) : entry, ...behind(idOf(entry))];
  });
  const placed = [...behind(ROOT_ID), ...entries];
  const ids = new Set(placed.map(idOf));
  return [...placed, ...aside.filter(({ prompt }) => !ids.has(prompt.id)).map(toEntry)];
}

/** The messages as they are shown. An edit hides all below it while it is under way. */
export function joinThread(conversation: Conversation): ThreadMessage[] {
  const entries = entriesOf(conversation);
  const pending = conversation.local.find(isPending);
  const end = entries.findIndex((entry) => idOf(entry) === pending?.prompt.id) + 1;
  return entries.slice(0, end || undefined).flat();
}

/** The message that a prompt follows for the server when it stands behind these. */
export function parentBehind(conversation: Conversation, entries: readonly Entry[]): string {
  const { saved } = conversation;
  for (const entry of entries.toReversed()) {
    const [{ id }, ...answers] = entry;
    const exchange = findExchange(conversation, id);
    if (!exchange) return entry.at(-1)!.id;
    if (isInChain(exchange)) return exchange.answer.id;
    // Below an edit that took the place of nothing, there is an answer that counts.
    if (exchange.until !== undefined) continue;
    if (!exchange.answer.error) return exchange.answer.id;
    const known = saved.get(id);
    if (exchange.delivery === "stopped" && known && !answers.some(hasContent)) {
      return newestOf(nodesOf(saved, known.childrenId))?.id ?? id;
    }
  }
  return ROOT_ID;
}

/** Whether nothing has been said since a prompt, so that it can be sent again where it stands. */
export function isLatest({ local }: Conversation, entries: readonly Entry[], promptId: string): boolean {
  const last = idOf(entries.at(-1));
  const { prompt, delivery, until } = local.at(-1) ?? {};
  return promptId === last || (promptId === prompt?.id && delivery === "aside" && until === last);
}

/** What is attached to the prompts of every branch. What never went up with a prompt that failed is not in the chat. */
export function attachmentsIn({ saved, local }: Pick<Conversation, "saved" | "local">): ChatAttachment[] {
  const others = [...saved.values()].filter(({ id, role }) => role === "user" && !findExchange({ local }, id));
  const own = local.flatMap((exchange) => {
    const { attachments = [] } = exchange.prompt;
    return isPending(exchange) ? attachments : attachments.filter((attachment) => !isPreviewAttachment(attachment));
  });
  return [...others.flatMap(({ attachments = [] }) => attachments), ...own];
}
