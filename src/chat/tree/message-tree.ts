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

/** The newest branch, oldest message first. */
export function buildThread(tree: MessageTree): ThreadMessage[] {
  const branch: ThreadMessage[] = [];
  const visited = new Set<string>();
  let node = tree.get(ROOT_ID);
  while (node && !visited.has(node.id)) {
    if (node.role !== "system") branch.push(node);
    visited.add(node.id);
    node = newestOf(nodesOf(tree, node.childrenId));
  }
  return branch;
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

export const isAnswering = ({ status }: Pick<MessageNode, "status">) => status === "LOADING" || status === "STREAMING";
