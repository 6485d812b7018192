import type { ChatAttachment } from "@/api/attachments";
import type { ChatTurnInput } from "@/api/chats";
import { ChatRefusedError, ChatStreamError, describeError } from "@/api/errors";
import { forgetMessages } from "@/api/mutations/cached-chats";
import { QOI } from "@/api/paged-queries";
import { QO } from "@/api/queries";
import { analytics } from "@/utils/analytics";
import { createTurnHaptics } from "@/utils/haptics";
import { logger, setCrashKey } from "@/utils/logger";

import type { ModelChoice } from "@/models/catalogue";
import { MAGIC_MODEL } from "@/models/magic";
import { splitChatRefs } from "../refs/chat-refs";
import { useCurrentChat } from "../store/current-chat";
import { ROOT_ID, type MessageNode } from "../tree/message-tree";
import { findAnsweringChat, holdAnsweringChat, releaseAnsweringChat } from "./answering";
import type { ChatSession } from "./chat-session";
import { createAnswer } from "./on-event";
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

/**
 * Has a prompt answered, from its uploads to the finished, stopped or failed answer in the tree. It goes on when the
 * chat's screen closes, and never fails itself.
 */
export async function runTurn(chat: ChatSession, request: TurnRequest): Promise<void> {
  const { chatId, chatStore, streamingStore, queryClient } = chat;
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

  /** Puts the answer into the tree as it is, and leaves the chat to the next turn. */
  function finish(outcome: Partial<MessageNode>): void {
    const parts = answer.buffer.complete();
    const holder = findAnsweringChat(chatId)?.controller ?? controller;
    if (holder === controller) streamingStore.flush(parts);
    chatStore.getState().updateMessage(request.childId, (message) => ({ ...message, parts, ...outcome }));
    if (holder !== controller) return;
    releaseAnsweringChat(chatId, controller);
    chatStore.getState().setGenerating(false);
    releaseGlow();
  }

  holdAnsweringChat(chatId, { chat, controller });
  chat.hasAnswered = true;
  chat.haptics?.cancel();
  chat.haptics = haptics;
  chatStore.getState().setError(null);
  chatStore.getState().setGenerating(true);
  streamingStore.set([]);
  haptics.waiting();

  const context = { chatId, model: request.isMagic ? MAGIC_MODEL.id : request.model };
  let attachments: ChatAttachment[] | undefined;
  let isSent = false;
  let failure: unknown;
  try {
    attachments = await Promise.race([
      settleTurnAttachments(chat, request.messageId, request.attachments),
      untilAborted(signal),
    ]);
    trackTurn(chat, request);
    setCrashKey("model", context.model);
    logger.info(context, "INFO/CHAT/STREAM_STARTED");
    await chat.streamChat(
      turnInput(chat, request, attachments),
      (frame) => {
        if (!signal.aborted) answer.onEvent(frame);
      },
      signal,
      () => {
        isSent = true;
      },
    );
    failure = answer.refusal;
  } catch (reason) {
    failure = reason;
  }

  if (signal.aborted) {
    finish({ status: "SUCCESS", isUnsent: !isSent });
    logger.info(context, "INFO/CHAT/STREAM_ABORTED");
  } else if (failure) {
    const type = failure instanceof ChatRefusedError ? failure.type : undefined;
    finish({ status: "ERROR", error: { message: describeError(failure), type } });
    haptics.failed();
    if (attachments) logTurnFailure(failure, chatId, request, answer.hasStarted);
    else logUploadFailure(failure, chatId, request);
    if (isSent) void queryClient.invalidateQueries({ queryKey: QO.ChatHistoryById(chatId).queryKey, exact: true });
  } else {
    finish({ status: "SUCCESS" });
    haptics.settled();
    logger.info(context, "INFO/CHAT/STREAM_FINISHED");
    void queryClient.invalidateQueries({ queryKey: chatListKey(chat), exact: true });
  }
  void queryClient.invalidateQueries({ queryKey: QO.UserStatus.queryKey });
  // Nobody looks at the chat now. The next to open it gets it whole from the service.
  if (useCurrentChat.getState().chatId !== chatId) forgetMessages(queryClient, chatId);
}

const untilAborted = (signal: AbortSignal) =>
  new Promise<never>((_resolve, reject) =>
    signal.addEventListener("abort", () => reject(new Error("The turn was stopped.")), { once: true }),
  );

const chatListKey = ({ projectId }: ChatSession) =>
  projectId ? QOI.ProjectChats(projectId, "MY_THREADS").queryKey : QOI.ChatHistory.queryKey;

function turnInput(chat: ChatSession, request: TurnRequest, attachments: ChatAttachment[]): ChatTurnInput {
  const { childId, content, messageId, model, mediaModel, parentId } = request;
  const [chatRef] = splitChatRefs(content).refs;
  return {
    attachments,
    chatId: chat.chatId,
    childId,
    content,
    imageModel: mediaModel?.kind === "image" ? mediaModel.id : undefined,
    messageId,
    model,
    parentId,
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
