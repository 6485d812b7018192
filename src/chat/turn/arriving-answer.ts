/*
 * Sorts the frames of one answer's stream by event. Deltas pass through the part buffer into the
 * streaming store, while status, model, attachments and usage totals are written to the message in
 * the chat store. Account usage goes into the query cache instead. A server error is only kept,
 * for the caller to read.
 */
import type { QueryClient } from "@tanstack/react-query";

import { isZephalChatAttachment } from "@/api/attachments";
import type { StreamFrame } from "@/api/chats";
import { ChatRefusedError } from "@/api/errors";
import { QO } from "@/api/queries";
import type { StreamDelta } from "@/api/records";
import { logger } from "@/utils/logger";

import type { StreamingStore } from "../live/streaming-store";
import { toolCallAspectRatio } from "../parts/generated-media";
import { isTextPart } from "../parts/message-part";
import { ZephalPartBuffer } from "../parts/part-buffer";
import type { ChatStore } from "../store/chat-store";
import type { MessageNode } from "../tree/message-tree";

type ArrivingAnswerOptions = {
  messageId: string;
  chatStore: ChatStore;
  streamingStore: StreamingStore;
  queryClient: QueryClient;
  /** Called once, when the first text has arrived. */
  onText: () => void;
};

/** Reads the events of an answer's stream, and updates the chat with them. */
export type ArrivingAnswer = {
  readonly buffer: ZephalPartBuffer;
  readonly hasStarted: boolean;
  /** Whether the server has sent any event. */
  readonly hasFrames: boolean;
  /** The error that the server has sent. The turn fails with it when the stream has ended. */
  readonly refusal?: ChatRefusedError;
  onEvent: (frame: StreamFrame) => void;
};

export function createArrivingAnswer(options: ArrivingAnswerOptions): ArrivingAnswer {
  const { messageId, chatStore, streamingStore, queryClient, onText } = options;
  const buffer = new ZephalPartBuffer();
  let hasStarted = false;
  let hasFrames = false;
  let hasText = false;
  let refusal: ChatRefusedError | undefined;

  const update = (fields: Partial<MessageNode>) =>
    chatStore.getState().updateMessage(messageId, (message) => ({ ...message, ...fields }));

  function addDelta(delta: StreamDelta) {
    // The status is written at the first delta only, so later ones don't update the message for it
    // again.
    if (!hasStarted) update({ status: "STREAMING" });
    hasStarted = true;
    const mediaAspectRatio = toolCallAspectRatio(delta);
    if (mediaAspectRatio) update({ mediaAspectRatio });
    const parts = buffer.apply(delta);
    // A first delta that yields no text part leaves the flag unset, so `onText` waits for a later
    // one.
    if (!hasText && parts.some(isTextPart)) {
      hasText = true;
      onText();
    }
    streamingStore.set(parts);
  }

  function onEvent({ event, data }: StreamFrame) {
    hasFrames = true;
    switch (event) {
      case "message":
        return addDelta(data.data);
      case "metadata": {
        const modelId = data.payload?.model;
        if (!modelId) return;
        update({ modelId });
        // A model can arrive before any delta; the parts are then shown while `hasStarted` is
        // still false.
        return streamingStore.set(buffer.applyModel(modelId));
      }
      case "attachments": {
        const attachments = data.payload.filter(isZephalChatAttachment);
        // When the filter leaves nothing, the message keeps the attachments it has.
        if (attachments.length > 0) update({ attachments });
        return;
      }
      case "turnUsage": {
        const { totals, tools } = data;
        if (totals && tools) update({ usage: { totals, tools } });
        return;
      }
      case "usage": {
        // Spreading an undefined field would erase the cached value: {a: 1, b: 2} with {a:
        // undefined, b: 3} must give {a: 1, b: 3}. If no status is cached, the updater returns
        // undefined and the cache stays as it is.
        const changes = Object.fromEntries(Object.entries(data).filter(([, value]) => value !== undefined));
        queryClient.setQueryData(
          QO.UserStatus.queryKey,
          (status) => status && { ...status, data: { ...status.data, ...changes } },
        );
        return;
      }
      case "ad":
        if (data.ad) return update({ ad: data.ad });
        return logger.error(new Error("Ad event carried no ad"), "ERROR/CHAT/AD_EVENT_WITHOUT_AD", { messageId });
      case "error":
        // Nothing is thrown here, so later frames are still handled, and a second error replaces
        // the first.
        refusal = new ChatRefusedError(data.message ?? "", data.type);
    }
  }

  return {
    buffer,
    // Getters read the current variables; plain properties would keep the values from creation.
    get hasStarted() {
      return hasStarted;
    },
    get hasFrames() {
      return hasFrames;
    },
    get refusal() {
      return refusal;
    },
    onEvent,
  };
}
