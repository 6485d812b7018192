import { isZephalChatAttachment } from "@/api/attachments";
import type { ChatThread, HistoryMessage } from "@/api/records";

import { MAGIC_PROGRESS_NAME, type MessagePart } from "../parts/message-part";
import { contentV2ToParts } from "../parts/saved-parts";
import { ROOT_ID, rootNode, type MessageNode, type MessageTree } from "./message-tree";

const isMagicPart = (part: MessagePart) => part.type === "progress" && part.name === MAGIC_PROGRESS_NAME;

type Content = Pick<MessageNode, "parts" | "attachments">;

/**
 * Long answers take time to parse, so their content is cached. The key is an answer's `contentV2`, which stays the same
 * object when the chat is loaded again. The record around it changes with each prompt that follows.
 */
const parsedContents = new WeakMap<object, Content>();

function contentOf(message: HistoryMessage): Content {
  const { role, content = "", contentV2, attachments } = message;
  const record = contentV2?.length && !attachments ? contentV2 : message;
  const read = parsedContents.get(record) ?? {
    parts: role === "user" ? [{ type: "text", text: content }] : contentV2ToParts(contentV2, content),
    attachments: attachments?.filter(isZephalChatAttachment),
  };
  parsedContents.set(record, read);
  return read;
}

function toNode(message: HistoryMessage): MessageNode {
  const { id, parentId, childrenId, role, contentV2, modelId, timestamp, usage } = message;
  const { parts, attachments } = contentOf(message);
  return {
    id,
    parentId: parentId && parentId !== id ? parentId : ROOT_ID,
    childrenId: (childrenId ?? []).filter((child) => child !== id),
    role,
    status: "SUCCESS",
    timestamp: new Date(timestamp).getTime(),
    parts,
    attachments,
    modelId,
    usage,
    isMagic: contentV2 && parts.some(isMagicPart),
  };
}

const trees = new WeakMap<ChatThread, MessageTree>();

/**
 * The tree of a saved chat. An unchanged thread keeps its tree, so that a chat merges it only once, although both its
 * screen and its turns load it.
 */
export function treeFromThread(thread: ChatThread | null | undefined): MessageTree {
  const messages = thread ?? {};
  const tree = trees.get(messages) ?? createTreeFrom(messages);
  trees.set(messages, tree);
  return tree;
}

/** Messages whose parent is missing become children of the root, so that none is lost. */
function createTreeFrom(thread: ChatThread): MessageTree {
  const root = rootNode();
  const tree = new Map([[ROOT_ID, root]]);
  for (const message of Object.values(thread)) {
    if (message?.id && message.id !== ROOT_ID) tree.set(message.id, toNode(message));
  }
  for (const node of tree.values()) {
    if (node === root) continue;
    const parent = tree.get(node.parentId ?? ROOT_ID) ?? root;
    node.parentId = parent.id;
    if (!parent.childrenId.includes(node.id)) parent.childrenId.push(node.id);
  }
  for (const node of tree.values()) node.childrenId = node.childrenId.filter((id) => tree.has(id));
  return tree;
}
