import type { ChatTurnInput, StreamFrame } from "@/api/chats";
import { ChatRefusedError, ChatStreamError, describeError } from "@/api/errors";
import { isAboutProjects, QO } from "@/api/queries";
import type { ModelChoice } from "@/models/catalogue";
import { MAGIC_MODEL } from "@/models/magic";
import { abortable } from "@/utils/abortable";
import { analytics } from "@/utils/analytics";
import { createTurnHaptics } from "@/utils/haptics";
import { logger, setCrashKey } from "@/utils/logger";
import { untilSignOut } from "@/utils/stores";

import { getTextFromParts } from "../parts/message-part";
import { splitChatRefs } from "../refs/chat-refs";
import { isPreviewAttachment } from "../staged/local-previews";
import { end, receive, send, type Exchange } from "../tree/exchanges";
import { ROOT_ID, type MessageError } from "../tree/message-tree";
import { holdAnsweringChat, releaseAnsweringChat } from "./answering";
import { createAnswer, type ArrivingAnswer } from "./arriving-answer";
import { catchUp, hearNews, noteStored, refreshChatList } from "./catch-up";
import type { ChatSession } from "./chat-session";
import { watchSilence } from "./silence";
import { settleTurnAttachments } from "./settle-attachments";

/** Its exchange waits in the chat. */
export type TurnRequest = { kind: "send" | "regenerate" | "edit"; answerId: string } & ModelChoice;

type Outcome = { kind: "answered" } | { kind: "stopped" } | { kind: "failed"; failure: unknown; isUploaded: boolean };

/**
 * Has a prompt answered, from its uploads to the finished, stopped or failed answer in the chat. It goes on when the
 * chat's screen closes, and never fails itself.
 */
export async function runTurn(chat: ChatSession, request: TurnRequest): Promise<void> {
  const { chatId, chatStore, streamingStore, queryClient } = chat;
  const { answerId } = request;
  const controller = new AbortController();
  const haptics = createTurnHaptics();
  const releaseGlow = () => chat.glow.setState({ sustain: false });
  const answer = createAnswer({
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
  chatStore.getState().setGenerating(true);
  streamingStore.set([]);
  haptics.waiting();

  const outcome = await untilSignOut(takeTurn(chat, request, answer, controller));
  const parts = answer.buffer.complete();
  streamingStore.flush(parts);
  const error = outcome.kind === "failed" ? errorOf(outcome.failure) : undefined;
  chatStore.getState().change((said) => end(said, answerId, parts, error));
  releaseAnsweringChat(chatId, controller);
  chatStore.getState().setGenerating(false);
  releaseGlow();

  if (outcome.kind === "answered") haptics.settled();
  if (outcome.kind === "failed") haptics.failed();
  logOutcome(chat, request, outcome, answer.hasStarted);
  if (chatStore.getState().isStored) refreshChatList(chat);
  void catchUp(chat);
  void queryClient.invalidateQueries({ queryKey: QO.UserStatus.queryKey });
  // Others may have archived the project, or changed what the user may do there.
  if (chat.projectId && outcome.kind === "failed") void queryClient.invalidateQueries({ predicate: isAboutProjects });
}

async function takeTurn(
  chat: ChatSession,
  request: TurnRequest,
  answer: ArrivingAnswer,
  controller: AbortController,
): Promise<Outcome> {
  const { signal } = controller;
  let isUploaded = false;
  try {
    await abortable(settleTurnAttachments(chat, exchangeOf(chat, request).prompt), signal);
    isUploaded = true;
    trackTurn(chat, request);
    logger.info(contextOf(chat, request), "INFO/CHAT/STREAM_STARTED");
    const silence = watchSilence(chat, request.answerId, () => controller.abort());
    const onEvent = (frame: StreamFrame) => {
      silence.interrupt();
      if (!signal.aborted) answer.onEvent(frame);
    };
    await chat
      .streamChat(turnInput(chat, request, signal), onEvent, signal, () => onReceived(chat, request))
      .finally(silence.end);
    if (answer.refusal) throw answer.refusal;
    // Such as the page of a network that wants a sign-in first.
    if (!answer.hasFrames) throw new ChatStreamError(new Error("The connection brought nothing"), 0, 0);
    return { kind: signal.aborted ? "stopped" : "answered" };
  } catch (failure) {
    return signal.aborted ? { kind: "stopped" } : { kind: "failed", failure, isUploaded };
  }
}

function exchangeOf({ chatStore }: ChatSession, { answerId }: TurnRequest): Exchange {
  const exchange = chatStore.getState().own.find(({ answer }) => answer.id === answerId);
  if (!exchange) throw new Error("The prompt has gone.");
  return exchange;
}

/** The service has answered the request, so it has the prompt. */
function onReceived(chat: ChatSession, { answerId }: TurnRequest): void {
  chat.chatStore.getState().change((said) => receive(said, answerId));
  noteStored(chat);
}

async function turnInput(chat: ChatSession, request: TurnRequest, signal: AbortSignal): Promise<ChatTurnInput> {
  const { answerId, model, mediaModel } = request;
  await abortable(hearNews(chat), signal);
  chat.chatStore.getState().change((said) => send(said, answerId));
  const { prompt } = exchangeOf(chat, request);
  const content = getTextFromParts(prompt.parts);
  const [chatRef] = splitChatRefs(content).refs;
  return {
    attachments: prompt.attachments,
    chatId: chat.chatId,
    answerId,
    content,
    imageModel: mediaModel?.kind === "image" ? mediaModel.id : undefined,
    promptId: prompt.id,
    model,
    parentId: prompt.parentId ?? ROOT_ID,
    projectId: chat.projectId,
    referencedChats: chatRef ? [chatRef.id] : [],
    videoModel: mediaModel?.kind === "video" ? mediaModel.id : undefined,
  };
}

const errorOf = (failure: unknown): MessageError => ({
  message: describeError(failure),
  type: failure instanceof ChatRefusedError ? failure.type : undefined,
});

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
      is_zephal_magic: isMagic,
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
