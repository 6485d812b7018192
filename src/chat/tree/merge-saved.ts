import { getTextFromParts } from "../parts/message-part";
import {
  entriesOf,
  findExchange,
  idsOutsideChain,
  promptIdOf,
  isInChain,
  isLatest,
  type Conversation,
  type Exchange,
} from "./conversation";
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

/** How much content a message has, to compare two copies of it. Each part that isn't text counts as one character. */
const lengthOf = ({ parts, attachments = [] }: ThreadMessage) =>
  getTextFromParts(parts).length + parts.filter(({ type }) => type !== "text").length + attachments.length;

/** Updates an exchange with the server's copy of its answer, if that has more content. */
function mergeAnswer(exchange: Exchange, saved: MessageTree): Exchange {
  const { prompt, answer, delivery } = exchange;
  const known = saved.get(prompt.id);
  if (!known || delivery === "waiting") return exchange;
  const { parentId } = known;
  const withParent = parentId === prompt.parentId ? exchange : { ...exchange, prompt: { ...prompt, parentId } };

  const { ad, error, mediaModelId, mediaAspectRatio, status, usage } = answer;
  const answers = nodesOf(saved, known.childrenId);
  const sameAnswer = answers.find(({ id }) => id === answer.id);
  // Only complete answers have a usage. If the latest answer failed, an earlier one may be complete.
  const copy =
    sameAnswer?.usage || !error ? sameAnswer : (newestOf(answers.filter((other) => other.usage)) ?? sameAnswer);
  const growth = copy ? lengthOf(copy) - lengthOf(answer) : -1;
  // A refusal by the server is final.
  if (!copy || error?.type || (copy.usage ? !hasContent(copy) : growth < 0)) return withParent;

  // The server's copy shows only by its steps that magic was used, and an answer that was stopped early has none.
  const isMagic = copy === sameAnswer ? answer.isMagic : copy.isMagic;
  const merged = { ...answer, ...copy, ad, isMagic, mediaModelId, mediaAspectRatio };
  if (error && !copy.usage) return growth > 0 ? { ...withParent, answer: { ...merged, status, error } } : withParent;
  if (error) return { ...withParent, answer: { ...merged, error: undefined }, previousAnswer: undefined };
  const hasMore = growth > 0 || (copy.usage && !usage);
  return hasMore ? { ...withParent, answer: merged } : withParent;
}

type Change = (conversation: Conversation, exchange: Exchange) => Conversation;

/** Accepts an answer that the server has completed although its request failed here, if no prompt was sent since. */
const acceptLate: Change = (conversation, exchange) => {
  const { delivery, prompt, answer } = exchange;
  if ((delivery !== "detached" && delivery !== "stopped") || answer.error) return conversation;
  const entries = entriesOf(conversation);
  const isShownElsewhere = buildThread(conversation.saved).some(({ id }) => id === answer.id);
  const takesPlace = isShownElsewhere && isLatest(conversation, entries, prompt.id);
  return takesPlace || prompt.id === promptIdOf(entries.at(-1)) ? acceptAnswer(conversation, exchange) : conversation;
};

/** An edit on another device can remove the prompt above an exchange outside the chain, which then moves to the end. */
const keepVisible: Change = (conversation, exchange) => {
  const { after } = exchange;
  if (isInChain(exchange) || after === ROOT_ID || !conversation.saved.has(after)) return conversation;
  const hasPlace = entriesOf(conversation).some((entry) => promptIdOf(entry) === after);
  return hasPlace ? conversation : moveExchange(conversation, { ...exchange, replacesUpTo: undefined });
};

/** Applies a change for each exchange, but not for those that an earlier change has removed. */
function applyToEach(conversation: Conversation, change: Change): Conversation {
  return conversation.local.reduce((changed, { prompt }) => {
    const exchange = findExchange(changed, prompt.id);
    return exchange ? change(changed, exchange) : changed;
  }, conversation);
}

/** Finds out which answered exchanges are saved on the server, and which ones another device has gone on without. */
function settleAnswered(conversation: Conversation): Conversation {
  const { saved, local } = conversation;
  const shownElsewhere = new Set(buildThread(saved).map(({ id }) => id));
  const outsideIds = idsOutsideChain(conversation);
  const branch = buildThread(saved, outsideIds);
  const branchIds = new Set(branch.map(({ id }) => id));
  // NaN is neither newer nor older than any time.
  const newestTime =
    branch.findLast((message) => message.role === "assistant" && hasContent(message))?.timestamp ?? NaN;
  // Another device still waits for an answer that will replace this branch. What was sent here must not disappear then.
  const hasRival = [...saved.values()].some(
    ({ id, role, timestamp }) => role === "user" && timestamp > newestTime && !branchIds.has(id) && !outsideIds.has(id),
  );

  const lastKnown = local.findLastIndex(({ prompt }) => saved.has(prompt.id));
  const isShown = (promptId: string) =>
    saved.has(promptId) || local.some(({ prompt, delivery }) => prompt.id === promptId && delivery !== "saved");

  function settle(exchange: Exchange, index: number): Exchange {
    const { delivery } = exchange;
    if (index < lastKnown && !saved.has(exchange.prompt.id)) {
      // The chat was deleted on another device, and a later prompt has begun it anew. This one stays above that.
      const after = isShown(exchange.after) ? exchange.after : ROOT_ID;
      if (delivery === "answered") return { ...exchange, delivery: "overtaken", after };
      return after === exchange.after ? exchange : { ...exchange, after };
    }
    const answer = saved.get(exchange.answer.id);
    if (delivery !== "answered" || !answer) return exchange;
    const isInBranch = branchIds.has(exchange.prompt.id);
    if (!isInBranch && newestTime > answer.timestamp) return { ...exchange, delivery: "overtaken" };
    const isWhole = lengthOf(answer) >= lengthOf(exchange.answer);
    return isWhole && shownElsewhere.has(answer.id) && !hasRival ? { ...exchange, delivery: "saved" } : exchange;
  }
  return { ...conversation, local: local.map(settle) };
}

/** Merges the server's copy of the chat. Not while a request is running, because the copy may lack its prompt. */
export function mergeSaved(conversation: Conversation, saved: MessageTree): Conversation {
  if (conversation.local.some(({ delivery }) => delivery === "sent")) return conversation;
  const local = conversation.local.map((exchange) => mergeAnswer(exchange, saved));
  const merged = applyToEach({ ...conversation, saved, local }, acceptLate);
  return applyToEach(settleAnswered(merged), keepVisible);
}
