import type { ChatAttachment } from "@/api/attachments";
import type { AdRecord, TurnUsage } from "@/api/records";

import type { MessagePart } from "../parts/message-part";

/** The synthetic node above a chat's first prompts. */
export const ROOT_ID = "root";

export type MessageRole = "system" | "user" | "assistant";

export type MessageStatus = "SUCCESS" | "LOADING" | "STREAMING" | "ERROR";

/** Why there is no whole answer. */
export type MessageError = {
  /** The text to show. None if the user has stopped the answer before it began. */
  message?: string;
  /** The server's error type, for a refusal. */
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
  /** The aspect ratio of an image or video that is being generated, such as "16:9". */
  mediaAspectRatio?: string;
};

/** A message of the visible branch, as the views read it. */
export type ThreadMessage = Omit<MessageNode, "childrenId">;

/** All messages of a chat by id, the root included. Never changed in place: a change makes a new map. */
export type MessageTree = ReadonlyMap<string, MessageNode>;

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
const timeOf = (node: MessageNode) => (Number.isNaN(node.timestamp) ? -Infinity : node.timestamp);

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

function isContent(part: MessagePart): boolean {
  if (part.type === "text") return part.text.trim() !== "";
  return part.type !== "progress" && part.type !== "reasoning";
}

type Content = { parts: readonly MessagePart[]; attachments?: readonly ChatAttachment[] };

/** Whether a message has content, and not only the steps before an answer. */
export const hasContent = ({ parts, attachments = [] }: Content): boolean =>
  attachments.length > 0 || parts.some(isContent);

/** A message and all above it. */
function pathTo(tree: MessageTree, node: MessageNode | undefined): ReadonlySet<MessageNode> {
  const path = new Set<MessageNode>();
  for (let above = node; above && !path.has(above); above = tree.get(above.parentId ?? "")) path.add(above);
  return path;
}

/**
 * The branch with the newest answer, oldest message first. The newest prompt doesn't decide: if it has no answer, it
 * may have reached the server late, and would hide later messages. Nor do the ignored prompts.
 *
 * An incomplete answer replaces at most the last exchange. It may belong to an edited prompt that was refused after the
 * first words, and would hide the conversation below.
 */
export function buildThread(tree: MessageTree, ignored: ReadonlySet<string> = new Set()): ThreadMessage[] {
  const isIgnored = ({ id, parentId }: MessageNode) => ignored.has(id) || ignored.has(parentId ?? "");
  // In the order of their parents' lists, by which the later of two equally new answers wins.
  const answers = [...tree.values()]
    .flatMap(({ childrenId }) => nodesOf(tree, childrenId))
    .filter((node) => node.role === "assistant" && hasContent(node) && !isIgnored(node));
  // Only complete answers have a usage. Above the answer are its prompt and the message before that.
  const [complete, , before] = pathTo(tree, newestOf(answers.filter(({ usage }) => usage)));
  const deciding = complete
    ? answers.filter((answer) => timeOf(answer) >= timeOf(complete) && pathTo(tree, answer).has(before ?? complete))
    : answers;
  const towardsNewest = pathTo(tree, newestOf(deciding));

  const branch: ThreadMessage[] = [];
  const visited = new Set<string>();
  let node = tree.get(ROOT_ID);
  while (node && !visited.has(node.id)) {
    if (node.role !== "system") branch.push(node);
    visited.add(node.id);
    const children = nodesOf(tree, node.childrenId);
    node =
      children.find((child) => towardsNewest.has(child)) ?? newestOf(children.filter((child) => !isIgnored(child)));
  }
  return branch;
}

export const isAnswering = ({ status }: Pick<MessageNode, "status">) => status === "LOADING" || status === "STREAMING";
