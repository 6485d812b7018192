import type { ChatAttachment } from "@/api/attachments";
import type { ChatTurnInput } from "@/api/chats";
import { ChatRefusedError, ChatStreamError, describeError } from "@/api/errors";
import { QOI } from "@/api/paged-queries";
import { isAboutProjects, QO } from "@/api/queries";
import type { ModelChoice } from "@/models/catalogue";
import { MAGIC_MODEL } from "@/models/magic";
import { abortable } from "@/utils/abortable";
import { analytics } from "@/utils/analytics";
import { createTurnHaptics } from "@/utils/haptics";
import { logger, setCrashKey } from "@/utils/logger";
import { currentAccount } from "@/utils/stores";

import { splitChatRefs } from "../refs/chat-refs";
import {
  activeLeafId,
  newestBranch,
  removeMessages,
  ROOT_ID,
  type MessageError,
  type MessageNode,
} from "../tree/message-tree";
import { treeFromThread } from "../tree/saved-thread";
import { findAnsweringChat, holdAnsweringChat, releaseAnsweringChat } from "./answering";
import { followNewest } from "./catch-up";
import type { ChatSession } from "./chat-session";
import { createAnswer } from "./arriving-answer";
import { isPreviewAttachment, settleTurnAttachments } from "./settle-attachments";

export type TurnRequest = {
  kind: "send" | "regenerate" | "edit";
  /** The prompt's, among them previews of what is still being uploaded. */
  attachments: ChatAttachment[];
  /** The answer's message, which waits in the tree. */
  childId: string;
  /** The prompt with its references to other chats. */
  content: string;
  messageId: string;
  parentId: string;
} & ModelChoice;

/** How a turn ended. What the service never received can be sent again; the rest is on its way to be stored. */
type Outcome =
  | { kind: "answered" }
  | { kind: "stopped" }
  | { kind: "failed"; failure: unknown }
  | { kind: "unsent"; failure?: unknown };

/**
 * Has a prompt answered, from its uploads to the finished, stopped or failed answer in the tree. It goes on when the
 * chat's screen closes, and never fails itself.
 */
export async function runTurn(chat: ChatSession, request: TurnRequest): Promise<void> {
  const { chatId, chatStore, streamingStore, queryClient } = chat;
  const owner = currentAccount();
  const controller = new AbortController();
  const { signal } = controller;
  const haptics = createTurnHaptics();
  const releaseGlow = () => chat.glow.setState({ sustain: false });
  const answer = createAnswer({
    messageId: request.childId,
    chatStore,
    streamingStore,
    queryClient,
    onText: () => {
      haptics.arrived();
      releaseGlow();
    },
  });

  holdAnsweringChat(chatId, { chat, controller });
  chat.haptics?.cancel();
  chat.haptics = haptics;
  chatStore.getState().setError(null);
  chatStore.getState().setGenerating(true);
  streamingStore.set([]);
  haptics.waiting();

  const context = { chatId, model: request.isMagic ? MAGIC_MODEL.id : request.model };
  let isUploaded = false;
  /** The service has answered the request, so it has the prompt. */
  let isReceived = false;
  function onReceived() {
    isReceived = true;
    const isNew = !chatStore.getState().isStored;
    chatStore.getState().markStored();
    if (isNew) refreshChatList(chat);
  }

  async function takeTurn(): Promise<Outcome> {
    try {
      const attachments = await abortable(settleTurnAttachments(chat, request.messageId, request.attachments), signal);
      isUploaded = true;
      trackTurn(chat, request);
      setCrashKey("model", context.model);
      logger.info(context, "INFO/CHAT/STREAM_STARTED");
      await chat.streamChat(
        turnInput(chat, request, attachments),
        (frame) => {
          if (!signal.aborted) answer.onEvent(frame);
        },
        signal,
        onReceived,
      );
      if (answer.refusal) throw answer.refusal;
      // Such as the page of a network that wants a sign-in first.
      if (!answer.hasFrames && !signal.aborted)
        throw new ChatStreamError(new Error("The connection brought nothing"), 0, 0);
    } catch (failure) {
      if (signal.aborted) return isReceived ? { kind: "stopped" } : { kind: "unsent" };
      return { kind: isReceived && answer.hasFrames ? "failed" : "unsent", failure };
    }
    return { kind: signal.aborted ? "stopped" : "answered" };
  }

  const outcome = await takeTurn();
  // Nothing of the account is to come back after its sign-out.
  if (currentAccount() !== owner) return;
  const parts = answer.buffer.complete();
  const holder = findAnsweringChat(chatId)?.controller ?? controller;
  if (holder === controller) streamingStore.flush(parts);
  settleExchange(chat, request, outcome, parts);
  if (holder === controller) {
    releaseAnsweringChat(chatId, controller);
    chatStore.getState().setGenerating(false);
    releaseGlow();
  }

  if (outcome.kind === "answered") {
    haptics.settled();
    logger.info(context, "INFO/CHAT/STREAM_FINISHED");
  } else if ("failure" in outcome) {
    haptics.failed();
    if (isUploaded) logTurnFailure(outcome.failure, chatId, request, answer.hasStarted);
    else logUploadFailure(outcome.failure, chatId, request);
  } else {
    logger.info(context, "INFO/CHAT/STREAM_ABORTED");
  }
  if (isReceived) {
    refreshChatList(chat);
    const refreshed = refreshThread(chat);
    // Phones cut the connections of an app that the user has left, while the service goes on with the answer.
    if (outcome.kind === "failed") void refreshed.then(() => takeInThread(chat));
  }
  void queryClient.invalidateQueries({ queryKey: QO.UserStatus.queryKey });
  // Others may have archived the project, or changed what the user may do there.
  if (chat.projectId && "failure" in outcome) void queryClient.invalidateQueries({ predicate: isAboutProjects });
}

/** Puts the answer into the tree as it is. */
function settleExchange(
  { chatStore }: ChatSession,
  { childId, messageId }: TurnRequest,
  outcome: Outcome,
  parts: MessageNode["parts"],
): void {
  chatStore.getState().changeTree((tree) => {
    const [prompt, answer] = [tree.get(messageId), tree.get(childId)];
    if (!prompt || !answer) return tree;
    if (outcome.kind === "answered" || outcome.kind === "stopped") {
      return new Map(tree)
        .set(messageId, { ...prompt, writtenAfter: undefined })
        .set(childId, { ...answer, parts, status: "SUCCESS" });
    }
    const failed = { ...answer, parts, status: "ERROR" as const, error: errorOf(outcome.failure) };
    if (outcome.kind === "failed") return new Map(tree).set(childId, failed);
    const next = new Map(tree).set(childId, { ...failed, isUnsent: true });
    // The service may know the prompt from an earlier answer.
    if (prompt.childrenId.length > 1) return next;
    const others = newestBranch(removeMessages(next, [messageId]));
    return next.set(messageId, { ...prompt, isUnsent: true, writtenAfter: activeLeafId(others) });
  });
}

/** Without a failure the user has stopped the prompt on its way. */
const errorOf = (failure: unknown): MessageError => ({
  message: failure === undefined ? "" : describeError(failure),
  type: failure instanceof ChatRefusedError ? failure.type : undefined,
});

function refreshChatList({ projectId, queryClient }: ChatSession): void {
  const { queryKey } = projectId ? QOI.ProjectChats(projectId, "MY_THREADS") : QOI.ChatHistory;
  void queryClient.invalidateQueries({ queryKey, exact: true });
}

/** Has the cache, and with it the device, hold what was said. What was asked for before the end would lack it. */
async function refreshThread({ chatId, queryClient }: ChatSession): Promise<void> {
  const query = QO.ChatHistoryById(chatId);
  const entry = { queryKey: query.queryKey, exact: true };
  await queryClient.cancelQueries(entry);
  await queryClient.prefetchQuery({ ...query, staleTime: 0 });
  // The service may still write on an answer that was stopped or cut, so the next opening asks again.
  await queryClient.invalidateQueries({ ...entry, refetchType: "none" });
}

/** Shows what the service has made of the chat, as far as it is known. */
function takeInThread({ chatId, chatStore, queryClient }: ChatSession): void {
  const saved = queryClient.getQueryData(QO.ChatHistoryById(chatId).queryKey);
  if (saved) chatStore.getState().hydrate(treeFromThread(saved.data.thread));
}

async function turnInput(
  chat: ChatSession,
  request: TurnRequest,
  attachments: ChatAttachment[],
): Promise<ChatTurnInput> {
  const { childId, content, messageId, model, mediaModel } = request;
  const [chatRef] = splitChatRefs(content).refs;
  return {
    attachments,
    chatId: chat.chatId,
    childId,
    content,
    imageModel: mediaModel?.kind === "image" ? mediaModel.id : undefined,
    messageId,
    model,
    parentId: request.kind === "send" ? await followNewest(chat, request) : request.parentId,
    projectId: chat.projectId,
    referencedChats: chatRef ? [chatRef.id] : [],
    videoModel: mediaModel?.kind === "video" ? mediaModel.id : undefined,
  };
}

function trackTurn({ chatId, projectId }: ChatSession, { kind, isMagic, model, parentId }: TurnRequest): void {
  analytics.track({
    name: "generate_response",
    parameters: {
      chat_id: chatId,
      is_edit: kind === "edit",
      is_zephal_magic: isMagic,
      is_new_chat: parentId === ROOT_ID,
      is_project: projectId !== undefined,
      is_regenerate: kind === "regenerate",
      model_id: isMagic ? undefined : model,
    },
  });
}

function logTurnFailure(
  failure: unknown,
  chatId: string,
  { messageId, model }: TurnRequest,
  hasStarted: boolean,
): void {
  const { frames, pending } = failure instanceof ChatStreamError ? failure : {};
  logger.error(failure, "ERROR/CHAT/TURN_FAILED", { chatId, frames, pending, hasStarted, messageId, model });
}

function logUploadFailure(failure: unknown, chatId: string, { attachments }: TurnRequest): void {
  const count = attachments.filter(isPreviewAttachment).length;
  logger.error(failure, "ERROR/CHAT/UPLOAD_ATTACHMENTS_FAILED", { chatId, count });
}
