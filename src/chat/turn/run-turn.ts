import { isZephalImageAttachment, UPLOAD_LIMITS, type ChatAttachment } from "@/api/attachments";
import type { ChatTurnInput, StreamFrame } from "@/api/chats";
import { ChatRefusedError, ChatStreamError, describeError, TimeoutError, UserFacingError } from "@/api/errors";
import { isAboutProjects, QO } from "@/api/queries";
import { t } from "@/i18n";
import type { ModelChoice } from "@/models/catalogue";
import { MAGIC_MODEL } from "@/models/magic";
import { announce } from "@/platform/interaction/announce";
import { abortable } from "@/utils/abortable";
import { analytics } from "@/utils/analytics";
import { createTurnHaptics } from "@/utils/haptics";
import { logger, setCrashKey } from "@/utils/logger";
import { untilSignOut } from "@/utils/stores";

import { getTextFromParts } from "../parts/message-part";
import { splitChatRefs } from "../refs/chat-refs";
import { isPreviewAttachment } from "../staged/local-previews";
import { useCurrentChat } from "../store/current-chat";
import type { Exchange } from "../tree/conversation";
import { endExchange, markSent, type TurnResult } from "../tree/exchanges";
import { ROOT_ID } from "../tree/message-tree";
import { holdAnsweringChat, releaseAnsweringChat } from "./answering";
import { createArrivingAnswer, type ArrivingAnswer } from "./arriving-answer";
import type { ChatSession } from "./chat-session";
import { awaitRefresh, refreshAfterTurn, refreshChat, refreshChatList } from "./refresh-chat";
import { startWatchdog } from "./watchdog";

/** The exchange with this answer must already be in the chat. */
export type TurnRequest = { kind: "send" | "regenerate" | "edit"; answerId: string } & ModelChoice;

type Outcome = { kind: "answered" } | { kind: "stopped" } | { kind: "failed"; failure: unknown; isUploaded: boolean };

/**
 * Gets the answer to a prompt, from the prompt's uploads to the finished, stopped or failed answer in the chat. It goes
 * on when the chat's screen closes, and never rejects.
 */
export async function runTurn(chat: ChatSession, request: TurnRequest): Promise<void> {
  const { chatId, chatStore, streamingStore, queryClient } = chat;
  const { answerId } = request;
  const controller = new AbortController();
  const haptics = createTurnHaptics();
  const releaseGlow = () => chat.glow.setState({ sustain: false });
  const answer = createArrivingAnswer({
    messageId: answerId,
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
  streamingStore.set([]);
  haptics.waiting();
  announceIn(chat, t("chat.assistant.zephalThinking"));

  const outcome = await untilSignOut(takeTurn(chat, request, answer, controller));
  const parts = answer.buffer.complete();
  streamingStore.flush(parts);
  chatStore.getState().change((conversation) => endExchange(conversation, answerId, parts, resultOf(outcome)));
  releaseAnsweringChat(chatId, controller);
  releaseGlow();

  if (outcome.kind === "answered") {
    haptics.settled();
    announceIn(chat, t("chat.assistant.answerCrafted"));
  }
  if (outcome.kind === "failed") haptics.failed();
  logOutcome(chat, request, outcome, answer.hasStarted);
  if (chatStore.getState().isSaved) void refreshChatList(chat);
  void refreshAfterTurn(chat);
  void queryClient.invalidateQueries({ queryKey: QO.UserStatus.queryKey });
  // The turn may have failed because another member has archived the project or changed the user's role.
  if (chat.projectId && outcome.kind === "failed") void queryClient.invalidateQueries({ predicate: isAboutProjects });
}

/** Announces a text to screen readers, but only if the chat is on screen. */
function announceIn({ chatId }: ChatSession, text: string): void {
  if (useCurrentChat.getState().chatId === chatId) announce(text);
}

async function takeTurn(
  chat: ChatSession,
  request: TurnRequest,
  answer: ArrivingAnswer,
  controller: AbortController,
): Promise<Outcome> {
  const { signal } = controller;
  let isUploaded = false;
  let isLost = false;
  try {
    await abortable(settleAttachments(chat, request), signal);
    isUploaded = true;
    const refusal = refusalOf(request, exchangeOf(chat, request).prompt.attachments);
    if (refusal) throw refusal;
    trackTurn(chat, request);
    logger.info(contextOf(chat, request), "INFO/CHAT/STREAM_STARTED");
    const watchdog = startWatchdog(chat, request.answerId, (outcome) => {
      isLost = outcome === "lost";
      controller.abort();
    });
    const onEvent = (frame: StreamFrame) => {
      watchdog.reset();
      if (!signal.aborted) answer.onEvent(frame);
    };
    await chat
      .streamChat(turnInput(chat, request, signal), onEvent, signal, () => {
        watchdog.reset();
        if (!chat.chatStore.getState().isSaved) void refreshChat(chat);
      })
      .finally(watchdog.stop);
    if (answer.refusal) throw answer.refusal;
    // For example, a public network has returned its own sign-in page. `describeError` finds "connection" in the text.
    if (!answer.hasFrames) throw new ChatStreamError(new Error("The connection returned no data"), 0, 0);
    return { kind: signal.aborted ? "stopped" : "answered" };
  } catch (failure) {
    if (isLost) return { kind: "failed", failure: new TimeoutError(), isUploaded };
    return signal.aborted ? { kind: "stopped" } : { kind: "failed", failure, isUploaded };
  }
}

/** The error for more images than a video model takes. It may have been chosen in another chat, or after the prompt. */
export function refusalOf(
  { mediaModel }: ModelChoice,
  attachments: readonly ChatAttachment[] = [],
): UserFacingError | undefined {
  const { imagesForVideo: max } = UPLOAD_LIMITS;
  if (mediaModel?.kind !== "video" || attachments.filter(isZephalImageAttachment).length <= max) return undefined;
  return new UserFacingError(t("attachments.limits.videoImages", { max }));
}

/** Waits for the prompt's uploads, and replaces their previews in the prompt. */
async function settleAttachments(chat: ChatSession, request: TurnRequest): Promise<void> {
  const { attachments = [] } = exchangeOf(chat, request).prompt;
  if (!attachments.some(isPreviewAttachment)) return;
  const settled = await chat.staged.getState().settleUploads(attachments);
  // Messages of another device may have moved the prompt meanwhile, which gives it a new id.
  const { id } = exchangeOf(chat, request).prompt;
  chat.chatStore.getState().updateMessage(id, (prompt) => ({ ...prompt, attachments: settled }));
}

function exchangeOf({ chatStore }: ChatSession, { answerId }: TurnRequest): Exchange {
  const exchange = chatStore.getState().local.find(({ answer }) => answer.id === answerId);
  if (!exchange) throw new Error("The prompt no longer exists.");
  return exchange;
}

async function turnInput(chat: ChatSession, request: TurnRequest, signal: AbortSignal): Promise<ChatTurnInput> {
  const { answerId, model, mediaModel, isMagic } = request;
  await abortable(awaitRefresh(chat), signal);
  chat.chatStore.getState().change((conversation) => markSent(conversation, answerId));
  const { prompt } = exchangeOf(chat, request);
  const content = getTextFromParts(prompt.parts);
  const [chatRef] = splitChatRefs(content).refs;
  return {
    attachments: prompt.attachments,
    chatId: chat.chatId,
    answerId,
    content,
    imageModel: mediaModel?.kind === "image" ? mediaModel.id : undefined,
    isMagic,
    promptId: prompt.id,
    model,
    parentId: prompt.parentId ?? ROOT_ID,
    projectId: chat.projectId,
    referencedChats: chatRef ? [chatRef.id] : [],
    videoModel: mediaModel?.kind === "video" ? mediaModel.id : undefined,
  };
}

function resultOf(outcome: Outcome): TurnResult {
  if (outcome.kind === "stopped") return { kind: "stopped", error: {} };
  if (outcome.kind === "answered") return { kind: "answered", error: { message: t("chat.assistant.couldNotAnswer") } };
  const { failure } = outcome;
  const type = failure instanceof ChatRefusedError ? failure.type : undefined;
  return { kind: "failed", error: { message: describeError(failure), type } };
}

const contextOf = ({ chatId }: ChatSession, { isMagic, model }: TurnRequest) => ({
  chatId,
  model: isMagic ? MAGIC_MODEL.id : model,
});

function trackTurn(chat: ChatSession, request: TurnRequest): void {
  const { kind, isMagic, model } = request;
  setCrashKey("model", contextOf(chat, request).model);
  analytics.track({
    name: "generate_response",
    parameters: {
      chat_id: chat.chatId,
      is_edit: kind === "edit",
      is_zephal_magic: isMagic ?? false,
      is_new_chat: exchangeOf(chat, request).prompt.parentId === ROOT_ID,
      is_project: chat.projectId !== undefined,
      is_regenerate: kind === "regenerate",
      model_id: isMagic ? undefined : model,
    },
  });
}

function logOutcome(chat: ChatSession, request: TurnRequest, outcome: Outcome, hasStarted: boolean): void {
  if (outcome.kind === "answered") return logger.info(contextOf(chat, request), "INFO/CHAT/STREAM_FINISHED");
  if (outcome.kind === "stopped") return logger.info(contextOf(chat, request), "INFO/CHAT/STREAM_ABORTED");
  const { chatId } = chat;
  const { failure, isUploaded } = outcome;
  const { prompt } = exchangeOf(chat, request);
  if (!isUploaded) {
    const count = prompt.attachments?.filter(isPreviewAttachment).length;
    return logger.error(failure, "ERROR/CHAT/UPLOAD_ATTACHMENTS_FAILED", { chatId, count });
  }
  const { frames, pending } = failure instanceof ChatStreamError ? failure : {};
  const context = { chatId, frames, pending, hasStarted, messageId: prompt.id, model: request.model };
  logger.error(failure, "ERROR/CHAT/TURN_FAILED", context);
}
