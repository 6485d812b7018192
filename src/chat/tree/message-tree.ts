import type { ChatAttachment } from "@/api/attachments";
import type { AdRecord, TurnUsage } from "@/api/records";

import type { MessagePart } from "../parts/message-part";

/** The synthetic node above a chat's first prompts. */
export const ROOT_ID = "root";

export type MessageRole = "system" | "user" | "assistant";

export type MessageStatus = "SUCCESS" | "LOADING" | "STREAMING" | "ERROR";

/** Why an answer failed: the text to show and, for a refusal, the server's error type. */
export type MessageError = {
  message: string;
  type?: string;
};

export type MessageNode = {
  id: string;
  /** Null only for the root. */
  parentId: string | null;
  childrenId: string[];
  role: MessageRole;
  status: MessageStatus;
  /** In milliseconds; decides which branch shows. */
  timestamp: number;
  parts: MessagePart[];
  attachments?: ChatAttachment[];
  modelId?: string;
  mediaModelId?: string;
  /** Magic chose the answering model. */
  isMagic?: boolean;
  usage?: TurnUsage;
  error?: MessageError;
  ad?: AdRecord;
  /** The shape that a generated picture or video will have, such as "16:9". */
  mediaAspectRatio?: string;
  /** The service never received this message, so nothing may refer to it. */
  isUnsent?: boolean;
  /** The prompt took the place of the same one, which had failed. */
  isSecondTry?: boolean;
  /**
   * Of a prompt that has no whole answer yet: the message after which it was written. There it stays visible, whatever
   * becomes of the branch that follows.
   */
  writtenAfter?: string;
};

/** A message of the visible branch, as the views read it. */
export type ThreadMessage = Omit<MessageNode, "childrenId">;

/** All messages of a chat by id, the root included. Never changed in place: a change makes a new map. */
export type MessageTree = ReadonlyMap<string, MessageNode>;

/** A message that is about to join the tree; its place and time come with the insertion. */
export type NewMessage = Omit<MessageNode, "childrenId" | "parentId" | "timestamp" | "parts"> & {
  parts?: MessagePart[];
};

export function rootNode(): MessageNode {
  return {
    id: ROOT_ID,
    parentId: null,
    childrenId: [],
    role: "system",
    status: "SUCCESS",
    timestamp: 0,
    parts: [],
  };
}

export const createTree = (): MessageTree => new Map([[ROOT_ID, rootNode()]]);

/** An unreadable time counts as the oldest. */
export const timeOf = (node: MessageNode) => (Number.isNaN(node.timestamp) ? -Infinity : node.timestamp);

export const nodesOf = (tree: MessageTree, ids: readonly string[]) =>
  ids.flatMap((id) => {
    const node = tree.get(id);
    return node ? [node] : [];
  });

/** The newest of some siblings; of two equally new ones the later in the list. */
export const newestOf = (nodes: readonly MessageNode[]) =>
  nodes.reduce<MessageNode | undefined>(
    (newest, node) => (newest && timeOf(node) < timeOf(newest) ? newest : node),
    undefined,
  );

/** The newest branch of what the service knows, oldest message first. */
export function newestBranch(tree: MessageTree): ThreadMessage[] {
  const branch: ThreadMessage[] = [];
  const visited = new Set<string>();
  let node = tree.get(ROOT_ID);
  while (node && !visited.has(node.id)) {
    if (node.role !== "system") branch.push(node);
    visited.add(node.id);
    node = newestOf(nodesOf(tree, node.childrenId).filter(({ isUnsent }) => !isUnsent));
  }
  return branch;
}

/** The next prompt takes the place of one that was refused: it says the same in other words. */
const isRefused = (answer: ThreadMessage | undefined) => answer?.error?.type !== undefined && !answer.isUnsent;

/** The conversation as it is shown: the newest branch, and in it the prompts that are still to be answered. */
export function buildThread(tree: MessageTree): ThreadMessage[] {
  const thread = newestBranch(tree);
  const shown = new Set(thread.map(({ id }) => id));
  const placed = new Set<string>();
  for (const prompt of tree.values()) {
    if (prompt.writtenAfter === undefined || shown.has(prompt.id)) continue;
    const answer = newestOf(nodesOf(tree, prompt.childrenId));
    if (isRefused(answer)) continue;
    // Where its branch has given way to another, it stands at their fork.
    const placeOf = (id: string) => thread.findIndex((message) => message.id === id);
    let before = prompt.writtenAfter;
    while (before !== ROOT_ID && placeOf(before) < 0) before = tree.get(before)?.parentId ?? ROOT_ID;
    let place = placeOf(before) + 1;
    if (isRefused(thread[place - 1])) {
      place -= 2;
      thread.splice(place, 2);
    }
    while (placed.has(thread[place]?.id ?? "")) place += 1;
    const exchange = answer ? [prompt, answer] : [prompt];
    thread.splice(place, 0, ...exchange);
    for (const { id } of exchange) placed.add(id);
  }
  return thread;
}

/** Hangs the messages in a chain under a parent, where they show at once, whatever the clocks say. */
export function insertMessages(
  tree: MessageTree,
  parentId: string,
  messages: readonly NewMessage[],
  now = Date.now(),
): MessageTree {
  const next = new Map(tree);
  let parent = next.get(parentId);
  for (const message of messages) {
    if (!parent) break;
    const newest = newestOf(nodesOf(next, parent.childrenId));
    const node: MessageNode = {
      ...message,
      parts: message.parts ?? [],
      childrenId: [],
      parentId: parent.id,
      timestamp: newest ? Math.max(now, timeOf(newest)) : now,
    };
    next.set(parent.id, { ...parent, childrenId: [...parent.childrenId, node.id] });
    next.set(node.id, node);
    parent = node;
  }
  return next;
}

export function updateNode(tree: MessageTree, id: string, update: (node: MessageNode) => MessageNode): MessageTree {
  const node = tree.get(id);
  return node ? new Map(tree).set(id, update(node)) : tree;
}

export const activeLeafId = (thread: readonly ThreadMessage[]): string => thread.at(-1)?.id ?? ROOT_ID;

/** The message that the next prompt follows: the last one, stepping back over exchanges that failed or were never sent. */
export function replyParentId(thread: readonly ThreadMessage[]): string {
  let last = thread.length - 1;
  while (last >= 0 && (thread[last]!.error || thread[last]!.isUnsent)) last -= thread[last]!.role === "user" ? 1 : 2;
  return thread[last]?.id ?? ROOT_ID;
}

export const isAnswering = ({ status }: Pick<MessageNode, "status">) => status === "LOADING" || status === "STREAMING";

export function removeMessages(tree: MessageTree, ids: readonly string[]): MessageTree {
  const next = new Map(tree);
  for (const id of ids) {
    const parent = next.get(next.get(id)?.parentId ?? "");
    if (parent) next.set(parent.id, { ...parent, childrenId: parent.childrenId.filter((child) => child !== id) });
    next.delete(id);
  }
  return next;
}
