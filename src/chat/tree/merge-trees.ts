import { getTextFromParts } from "../parts/message-part";
import { isAnswering, newestOf, nodesOf, ROOT_ID, timeOf, type MessageNode, type MessageTree } from "./message-tree";

/** Not all that an answer says is text: it may be a picture, or a question. */
const lengthOf = ({ parts }: MessageNode) =>
  getTextFromParts(parts).length + parts.filter(({ type }) => type !== "text").length;

/** What to show of a message that the service has stored and that is on the screen as well. */
function contentOf(stored: MessageNode, shown: MessageNode): MessageNode {
  if (isAnswering(shown)) return shown;
  const { status, error, writtenAfter, ad, mediaModelId, mediaAspectRatio } = shown;
  const known = { ...stored, writtenAfter, ad, mediaModelId, mediaAspectRatio };
  // The service tells what an answer cost once it is whole; a refusal stands.
  if (stored.usage && !shown.usage && !error?.type) return known;
  const hasMore =
    lengthOf(stored) > lengthOf(shown) || (stored.attachments?.length ?? 0) > (shown.attachments?.length ?? 0);
  return hasMore ? { ...known, status, error } : shown;
}

const isSameList = (one: readonly string[], other: readonly string[]) =>
  one.length === other.length && one.every((id, index) => id === other[index]);

/**
 * The one truth of a chat: all that the service has stored, and all that is shown and not stored yet. It holds in
 * whichever order the two come about.
 */
export function mergeTrees(stored: MessageTree, shown: MessageTree): MessageTree {
  const merged = new Map<string, MessageNode>();
  for (const node of stored.values()) {
    const twin = shown.get(node.id);
    const { parentId, childrenId, timestamp } = node;
    const content = twin ? contentOf(node, twin) : node;
    merged.set(node.id, { ...content, isUnsent: undefined, parentId, childrenId, timestamp });
  }
  for (const node of shown.values()) {
    if (merged.has(node.id)) continue;
    const parent = merged.get(node.parentId ?? ROOT_ID) ?? merged.get(ROOT_ID)!;
    const newest = newestOf(nodesOf(merged, parent.childrenId));
    const timestamp = newest ? Math.max(node.timestamp, timeOf(newest)) : node.timestamp;
    merged.set(parent.id, { ...parent, childrenId: [...parent.childrenId, node.id] });
    merged.set(node.id, { ...node, parentId: parent.id, childrenId: [], timestamp });
  }
  // What hasn't changed stays the same value, so that its row isn't drawn again.
  for (const [id, node] of merged) {
    const before = shown.get(id);
    if (before && isSameNode(before, node)) merged.set(id, before);
  }
  return merged;
}

const isSameNode = ({ childrenId, ...before }: MessageNode, { childrenId: children, ...after }: MessageNode) =>
  isSameList(childrenId, children) &&
  (Object.keys({ ...before, ...after }) as (keyof typeof before)[]).every((field) => before[field] === after[field]);
