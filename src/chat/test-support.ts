import { InlineTagReader } from "./parts/inline-tags";
import type { MessagePart } from "./parts/message-part";
import { newestOf, nodesOf, type MessageNode, type MessageTree } from "./tree/message-tree";

/** A message before it is inserted into a tree, which sets its parent and its time. */
export type NewMessage = Omit<MessageNode, "childrenId" | "parentId" | "timestamp" | "parts"> & {
  parts?: MessagePart[];
};

/** Inserts messages below a parent, each as the child of the one before. They are newer than their siblings. */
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
      timestamp: newest ? Math.max(now, newest.timestamp) : now,
    };
    next.set(parent.id, { ...parent, childrenId: [...parent.childrenId, node.id] });
    next.set(node.id, node);
    parent = node;
  }
  return next;
}

/** Parses the tags in an answer's text into parts. */
export function splitInlineTags(text: string, { canGrow = true } = {}): MessagePart[] {
  const reader = new InlineTagReader();
  reader.append(text);
  return reader.parts(canGrow);
}
