import { randomUUID } from "@/platform/random-uuid";

import { getTextFromParts, type MessagePart } from "../parts/message-part";
import {
  buildThread,
  isAnswering,
  newestOf,
  nodesOf,
  ROOT_ID,
  type MessageError,
  type MessageTree,
  type ThreadMessage,
} from "./message-tree";

/** What has become of a prompt. */
export type Delivery =
  /** Its uploads, or the words of others, are still loading. */
  | "waiting"
  /** The request is out. */
  | "sent"
  /** The service has the prompt. */
  | "answering"
  /** The answer is whole, or was stopped by the user. */
  | "answered"
  /** The answer broke off or was refused. */
  | "cut"
  /** As far as is known, the service doesn't have the prompt. */
  | "unsent"
  /** The service holds all of it, and decides whether it still shows. */
  | "saved";

/** A prompt of this device with its latest answer. */
export type Exchange = {
  delivery: Delivery;
  /** Its parent is the answer that it follows for the service, which passes over what failed. */
  prompt: ThreadMessage;
  answer: ThreadMessage;
  /** What an earlier try has brought. It stays until new words come. */
  earlier?: ThreadMessage;
  /** The prompt behind which it stands, or the root. */
  after: string;
  /** The prompts in whose place it stands. */
  replaces: readonly string[];
  /** It takes the place of all that follows, once the service has it. */
  isEdit?: boolean;
};

/** All that is known of what was said in a chat. What is shown is made of both, and never stored. */
export type Said = {
  /** As the service last gave it; never altered. */
  saved: MessageTree;
  /** The exchanges of this device, in the order in which they stand. */
  own: readonly Exchange[];
};

/** The messages of a new exchange. */
export type Words = Pick<Exchange, "prompt" | "answer">;

/** A prompt with its answers, as they stand in the thread. */
type Entry = [first: ThreadMessage, ...others: ThreadMessage[]];

const idOf = (entry: Entry | undefined) => entry?.[0].id ?? ROOT_ID;
const isRequestOut = ({ delivery }: Exchange) => delivery === "sent" || delivery === "answering";
const isReceived = ({ saved }: Said, { delivery, prompt }: Exchange) =>
  saved.has(prompt.id) || !["waiting", "sent", "unsent"].includes(delivery);

function entriesOf(thread: readonly ThreadMessage[]): Entry[] {
  const entries: Entry[] = [];
  for (const message of thread) {
    const last = entries.at(-1);
    if (last && message.role !== "user") last.push(message);
    else entries.push([message]);
  }
  return entries;
}

/** The place behind a prompt. Where its branch has given way to another, that is their fork. */
function placeBehind(entries: readonly Entry[], saved: MessageTree, prompt: string): number {
  const passed = new Set<string>();
  for (let id = prompt; id !== ROOT_ID && !passed.has(id); id = saved.get(id)?.parentId ?? ROOT_ID) {
    const place = entries.findIndex((entry) => idOf(entry) === id);
    if (place >= 0) return place + 1;
    // An older copy of the chat lacks its latest messages.
    if (!saved.has(id)) return entries.length;
    passed.add(id);
  }
  return 0;
}

/** An edit that didn't arrive gives back what it was to take the place of. */
const replacedBy = ({ delivery, isEdit, replaces }: Exchange) => (isEdit && delivery === "unsent" ? [] : replaces);

/** Whether there is more than the steps towards an answer. */
const hasWords = (parts: readonly MessagePart[]) =>
  parts.some(({ type }) => type !== "progress" && type !== "reasoning");

const answerOf = ({ answer, earlier }: Exchange): ThreadMessage =>
  !earlier || isAnswering(answer) || hasWords(answer.parts) ? answer : { ...answer, parts: earlier.parts };

function join({ saved, own }: Said): Entry[] {
  const replaced = new Set(own.flatMap(replacedBy));
  const entries = entriesOf(buildThread(saved)).filter((entry) => !replaced.has(idOf(entry)));
  const inserted = new Set<Entry>();
  for (const exchange of own) {
    const { prompt, after, delivery } = exchange;
    if (replaced.has(prompt.id)) continue;
    const entry: Entry = [prompt, answerOf(exchange)];
    const known = entries.findIndex((other) => idOf(other) === prompt.id);
    if (known >= 0) entries[known] = entry;
    if (known >= 0 || delivery === "saved") continue;
    let place = placeBehind(entries, saved, after);
    while (inserted.has(entries[place]!)) place += 1;
    entries.splice(place, 0, entry);
    inserted.add(entry);
  }
  return entries;
}

/** The conversation as it is shown: what the service shows, and in it the exchanges of this device. */
export const joinThread = (said: Said): ThreadMessage[] => join(said).flat();

/** What a prompt follows for the service, which must not lose sight of what stands before it. */
function parentBehind(saved: MessageTree, entries: readonly Entry[]): string {
  const branch = new Set(buildThread(saved).map(({ id }) => id));
  const last = entries
    .map((entry) => entry.at(-1)!)
    .findLast(({ id, error }) => !error && (branch.has(id) || !saved.has(id)));
  return last?.id ?? ROOT_ID;
}

/** Takes an exchange out. What stood behind it stands behind the one before. */
function without(own: readonly Exchange[], promptId: string): Exchange[] {
  const gone = own.find(({ prompt }) => prompt.id === promptId);
  return own.flatMap((exchange) => {
    if (exchange === gone) return [];
    return gone && exchange.after === promptId ? { ...exchange, after: gone.after } : exchange;
  });
}

/** Puts an exchange at the end, or an edit into the place of all that follows. */
function place(said: Said, exchange: Exchange): Said {
  const { saved, own } = said;
  const { prompt, answer } = exchange;
  const wasReceived = isReceived(said, exchange);
  const isEdit = exchange.isEdit && !wasReceived;
  const gone = [...(isEdit ? [] : exchange.replaces), prompt.id];
  const others = without(own, prompt.id);
  const entries = join({ saved, own: others }).filter((entry) => !gone.includes(idOf(entry)));
  const end = isEdit ? placeBehind(entries, saved, exchange.after) : entries.length;
  const [before, following] = [entries.slice(0, end), entries.slice(end).map(idOf)];
  const parentId = parentBehind(saved, before);

  // The service can't move a prompt that it has. In its old place, its new answer would hide what has been said since.
  const isElsewhere = prompt.parentId !== parentId || idOf(join(said).at(-1)) !== prompt.id;
  const isSaidAnew = wasReceived && isElsewhere;
  const id = isSaidAnew ? randomUUID() : prompt.id;
  const placed: Exchange = {
    ...exchange,
    isEdit,
    prompt: { ...prompt, id, parentId },
    answer: { ...answer, parentId: id },
    after: idOf(before.at(-1)),
    replaces: isEdit ? [...following, ...others.flatMap(replacedBy)] : isSaidAnew ? gone : exchange.replaces,
  };

  const isBehind = (other: Exchange) => following.includes(other.prompt.id);
  const firstBehind = others.findIndex(isBehind);
  if (firstBehind < 0) return { saved, own: [...others, placed] };
  const rest = others.slice(firstBehind).map((other) => {
    return isBehind(other) && other.after === placed.after ? { ...other, after: id } : other;
  });
  return { saved, own: [...others.slice(0, firstBehind), placed, ...rest] };
}

/** Says something at the end of the chat. It takes the place of a prompt that was refused: it says the same otherwise. */
export function say(said: Said, words: Words): Said {
  const last = said.own.find(({ prompt }) => prompt.id === idOf(join(said).at(-1)));
  const refused = last?.answer.error?.type === undefined ? undefined : last;
  return place(refused ? { ...said, own: without(said.own, refused.prompt.id) } : said, {
    ...words,
    delivery: "waiting",
    after: ROOT_ID,
    replaces: refused ? [...refused.replaces, refused.prompt.id] : [],
  });
}

/** Says something in the place of a prompt and of all that followed it. A prompt that never arrived is just said anew. */
export function edit(said: Said, promptId: string, words: Words): Said {
  const edited = said.own.find(({ prompt }) => prompt.id === promptId);
  const exchange = { ...words, delivery: "waiting" as const, replaces: [] };
  if (edited && !isReceived(said, edited)) {
    const { after, isEdit, replaces } = edited;
    const others = { ...said, own: without(said.own, promptId) };
    return place(others, { ...exchange, after, isEdit, replaces: [...replaces, promptId] });
  }
  const entries = join(said);
  const before = entries[entries.findIndex((entry) => idOf(entry) === promptId) - 1];
  return place(said, { ...exchange, after: idOf(before), isEdit: true });
}

/** Has a prompt answered once more: the last one where it stands, an earlier one at the end. */
export function tryAgain(said: Said, promptId: string, answer: ThreadMessage): Said {
  const entry = join(said).find((other) => idOf(other) === promptId);
  if (!entry) return said;
  const known = said.own.find(({ prompt }) => prompt.id === promptId);
  const before = known?.answer ?? entry.at(-1)!;
  return place(said, {
    after: ROOT_ID,
    replaces: [],
    ...known,
    prompt: entry[0],
    answer,
    earlier: hasWords(before.parts) ? before : known?.earlier,
    delivery: "waiting",
  });
}

const change = (said: Said, answerId: string, to: (exchange: Exchange) => Exchange): Said => ({
  ...said,
  own: said.own.map((exchange) => (exchange.answer.id === answerId ? to(exchange) : exchange)),
});

/** What the service has put something else in the place of is gone for good. */
function forgetReplaced(said: Said): Said {
  const settled = said.own.filter((exchange) => isReceived(said, exchange));
  const gone = new Set(settled.flatMap(({ replaces }) => replaces));
  return gone.size > 0 ? { ...said, own: said.own.filter(({ prompt }) => !gone.has(prompt.id)) } : said;
}

/** The request goes out. By now the words of others are known, and the prompt follows them. */
export function send(said: Said, answerId: string): Said {
  const exchange = said.own.find(({ answer }) => answer.id === answerId);
  return exchange?.delivery === "waiting"
    ? change(place(said, exchange), answerId, (placed) => ({ ...placed, delivery: "sent" }))
    : said;
}

export const receive = (said: Said, answerId: string): Said =>
  forgetReplaced(
    change(said, answerId, (exchange) =>
      exchange.delivery === "sent" ? { ...exchange, delivery: "answering" } : exchange,
    ),
  );

/** The turn is over. Without an error the answer is whole, or the user has stopped it. */
export function end(said: Said, answerId: string, parts: MessagePart[], failure?: MessageError): Said {
  return change(said, answerId, (exchange) => {
    const wasReceived = isReceived(said, exchange);
    const before = hasWords(parts) ? undefined : exchange.earlier;
    const isStopped = exchange.delivery !== "answering" || before?.error !== undefined;
    const error = failure ?? (isStopped ? { message: before?.error?.message ?? "" } : undefined);
    return {
      ...exchange,
      delivery: !wasReceived ? "unsent" : error ? "cut" : "answered",
      answer: { ...exchange.answer, parts, error, status: error ? "ERROR" : "SUCCESS" },
      earlier: before,
    };
  });
}

/** How much a message says. Not all of it is text: it may be a picture, or a question. */
const lengthOf = ({ parts, attachments = [] }: ThreadMessage) =>
  getTextFromParts(parts).length + parts.filter(({ type }) => type !== "text").length + attachments.length;

/** An exchange, with what the service has made of it. */
function compare(exchange: Exchange, saved: MessageTree, shown: ReadonlySet<string>): Exchange {
  const { prompt, answer, delivery, earlier } = exchange;
  const known = saved.get(prompt.id);
  if (!known || delivery === "waiting") return exchange;
  const { ad, mediaModelId, mediaAspectRatio, status, error, usage } = answer;
  const found: Exchange = {
    ...exchange,
    prompt: { ...prompt, parentId: known.parentId },
    delivery: error ? "cut" : delivery,
  };
  const stored = newestOf(nodesOf(saved, known.childrenId));
  if (!stored) return found;
  const isSame = stored.id === answer.id;
  // The service tells of magic by the steps of an answer, and one that was stopped early has none.
  const isMagic = isSame ? answer.isMagic : stored.isMagic;
  const told = { ...answer, ...stored, ad, isMagic, mediaModelId, mediaAspectRatio };
  const growth = isSame ? lengthOf(stored) - lengthOf(answer) : -1;
  // The service tells what an answer cost once it is whole; a refusal stands.
  const isWhole = stored.usage !== undefined && !error?.type && (isSame || error !== undefined);
  if (isWhole || (growth >= 0 && !error)) {
    const isNews = growth > 0 || error !== undefined || (isWhole && usage === undefined);
    const place = shown.has(stored.id) ? "saved" : "answered";
    return { ...found, delivery: place, answer: isNews ? { ...told, error: undefined } : answer, earlier: undefined };
  }
  if (!error || growth < 0) return found;
  return { ...found, answer: { ...told, status, error }, earlier: hasWords(told.parts) ? undefined : earlier };
}

/** Takes in what the service has. While a request is out, that may lack the request's prompt. */
export function learn(said: Said, saved: MessageTree): Said {
  if (said.own.some(isRequestOut)) return said;
  const shown = new Set(buildThread(saved).map(({ id }) => id));
  return forgetReplaced({ saved, own: said.own.map((exchange) => compare(exchange, saved, shown)) });
}

/**
 * What the device has to remember by itself. A prompt that seems not to have arrived may do so late, and then the service
 * hides what was said since.
 */
export function unsaved({ saved, own }: Said): Exchange[] {
  const shown = new Set(buildThread(saved).map(({ id }) => id));
  const firstUnsent = own.findIndex(({ delivery }) => delivery === "unsent");
  return own.filter(
    ({ delivery, replaces }, index) =>
      delivery !== "saved" || replaces.some((id) => shown.has(id)) || (firstUnsent >= 0 && index > firstUnsent),
  );
}

/** Every prompt that was ever said, with the answers that the service has, by id. */
export const everyMessage = ({ saved, own }: Said): ReadonlyMap<string, ThreadMessage> =>
  new Map([...saved, ...own.map(({ prompt }) => [prompt.id, prompt] as const)]);
