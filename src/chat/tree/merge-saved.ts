import { getTextFromParts } from "../parts/message-part";
import { entriesOf, findExchange, idOf, isInChain, isLatest, type Conversation, type Exchange } from "./conversation";
import { acceptAnswer, moveExchange } from "./exchanges";
import {
  buildThread,
  hasContent,
  newestOf,
  nodesOf,
  ROOT_ID,
  type MessageTree,
  type ThreadMessage,
} from "./message-tree";

/** How much a message says. Not all of it is text: it may be a picture, or a question. */
const lengthOf = ({ parts, attachments = [] }: ThreadMessage) =>
  getTextFromParts(parts).length + parts.filter(({ type }) => type !== "text").length + attachments.length;

/** An exchange with what the server has of its answer. */
function compare(exchange: Exchange, saved: MessageTree): Exchange {
  const { prompt, answer, delivery } = exchange;
  const known = saved.get(prompt.id);
  if (!known || delivery === "waiting") return exchange;
  const { parentId } = known;
  const found = parentId === prompt.parentId ? exchange : { ...exchange, prompt: { ...prompt, parentId } };

  const { ad, error, mediaModelId, mediaAspectRatio, status, usage } = answer;
  const answers = nodesOf(saved, known.childrenId);
  const own = answers.find(({ id }) => id === answer.id);
  // The server tells what an answer cost once it is whole. Where the latest try failed, an earlier one may be.
  const stored = own?.usage || !error ? own : (newestOf(answers.filter((other) => other.usage)) ?? own);
  const growth = stored ? lengthOf(stored) - lengthOf(answer) : -1;
  // A refusal stands.
  if (!stored || error?.type || (stored.usage ? !hasContent(stored) : growth < 0)) return found;

  // The server tells of magic by the steps of an answer, and one that was stopped early has none.
  const isMagic = stored === own ? answer.isMagic : stored.isMagic;
  const merged = { ...answer, ...stored, ad, isMagic, mediaModelId, mediaAspectRatio };
  if (error && !stored.usage) return growth > 0 ? { ...found, answer: { ...merged, status, error } } : found;
  if (error) return { ...found, answer: { ...merged, error: undefined }, earlier: undefined };
  const hasNews = growth > 0 || (stored.usage && !usage);
  return hasNews ? { ...found, answer: merged } : found;
}

type Change = (conversation: Conversation, exchange: Exchange) => Conversation;

/** An answer that came late counts as long as nothing has been said since its prompt. */
const acceptLate =
  (shown: ReadonlySet<string>): Change =>
  (conversation, exchange) => {
    if (isInChain(exchange) || exchange.delivery === "waiting" || exchange.answer.error) return conversation;
    const entries = entriesOf(conversation);
    const { id } = exchange.prompt;
    const takesPlace = shown.has(exchange.answer.id) && isLatest(conversation, entries, id);
    return takesPlace || id === idOf(entries.at(-1)) ? acceptAnswer(conversation, exchange) : conversation;
  };

/** An edit on another device can take away the place of what failed here. It moves to the end, and nothing follows it. */
const keepInSight: Change = (conversation, exchange) => {
  const { after } = exchange;
  if (isInChain(exchange) || after === ROOT_ID || !conversation.saved.has(after)) return conversation;
  const hasPlace = entriesOf(conversation).some((entry) => idOf(entry) === after);
  return hasPlace ? conversation : moveExchange(conversation, { ...exchange, until: undefined });
};

/** Goes through the exchanges, of which a change may take some away. */
function changeEach(conversation: Conversation, change: Change): Conversation {
  return conversation.local.reduce((changed, { prompt }) => {
    const exchange = findExchange(changed, prompt.id);
    return exchange ? change(changed, exchange) : changed;
  }, conversation);
}

/** Takes in what the server has. While a request is out, that may lack the request's prompt. */
export function mergeSaved(conversation: Conversation, saved: MessageTree): Conversation {
  if (conversation.local.some(({ delivery }) => delivery === "sent")) return conversation;
  const shown = new Set(buildThread(saved).map(({ id }) => id));
  const local = conversation.local.map((exchange) => compare(exchange, saved));
  const merged = changeEach(changeEach({ ...conversation, saved, local }, acceptLate(shown)), keepInSight);

  function isSaved({ delivery, answer }: Exchange): boolean {
    const stored = saved.get(answer.id);
    return delivery === "answered" && !!stored && shown.has(answer.id) && lengthOf(stored) >= lengthOf(answer);
  }
  const settle = (exchange: Exchange): Exchange => (isSaved(exchange) ? { ...exchange, delivery: "saved" } : exchange);
  return { ...merged, local: merged.local.map(settle) };
}
