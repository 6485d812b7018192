import { InlineTagReader } from "./parts/inline-tags";
import type { MessagePart } from "./parts/message-part";
import { newestOf, nodesOf, type MessageNode, type MessageTree } from "./tree/message-tree";

/** A message that is about to join the tree; its place and time come with the insertion. */
export type NewMessage = Omit<MessageNode, "childrenId" | "parentId" | "timestamp" | "parts"> & {
  parts?: MessagePart[];
};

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
      timestamp: newest ? Math.max(now, newest.timestamp) : now,
    };
    next.set(parent.id, { ...parent, childrenId: [...parent.childrenId, node.id] });
    next.set(node.id, node);
    parent = node;
  }
  return next;
}

/** Cuts a text into its parts: crafts, images, videos, consents to videos, and the text between them. */
export function splitInlineTags(text: string, { canGrow = true } = {}): MessagePart[] {
  const reader = new InlineTagReader();
  reader.append(text);
  return reader.parts(canGrow);
}
