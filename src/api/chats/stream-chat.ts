import { CancelledError, type QueryClient } from "@tanstack/react-query";

import { startTrace } from "@/platform/kits/performance";
import { abortable } from "@/utils/abortable";

import { getVexorBaseUrl } from "../server-url";
import { ChatStreamError, serviceErrorFrom } from "../errors";
import type { ThreadRequest, UserSettings } from "../generated/types.gen";
import { QO } from "../queries";
import { sendAsUser } from "../send-as-user";
import { currentSettings } from "../user-settings";
import { FrameReader, type StreamFrame } from "./stream-frame";
import { buildThreadRequest, type ChatTurnInput } from "./thread-request";
import { trackPrompt } from "./unanswered-prompts";

/**
 * Sends a prompt and calls `onEvent` with each event of the answer. Rejects with a `ServiceError` when the server
 * refuses, with a `ChatStreamError` when the stream breaks, and with the signal's reason when aborted. `onReceived` is
 * called when the server has accepted the prompt; before that, it may not have stored it.
 */
export type StreamChat = (
  input: ChatTurnInput | Promise<ChatTurnInput>,
  onEvent: (frame: StreamFrame) => void,
  signal?: AbortSignal,
  onReceived?: () => void,
) => Promise<void>;

export const createStreamChat =
  (queryClient: QueryClient): StreamChat =>
  async (input, onEvent, signal, onReceived) => {
    const settings = loadSettings(queryClient);
    const turn = await abortable(Promise.all([input, settings]), signal);
    const request = buildThreadRequest(...turn);
    const markAnswered = trackPrompt(request.message.id, request.chatId);
    const trace = startTrace("chat_stream", { model: request.model });
    const startedAt = Date.now();
    let frames = 0;
    const frameReader = new FrameReader((frame) => {
      if (frames === 0) trace.putMetric("first_frame_ms", Date.now() - startedAt);
      frames += 1;
      onEvent(frame);
    });
    try {
      const stream = (await openStream(request, signal)).getReader();
      onReceived?.();
      try {
        for (let chunk = await stream.read(); !chunk.done; chunk = await stream.read()) frameReader.push(chunk.value);
        frameReader.end();
        markAnswered();
      } catch (failure) {
        // Closes the connection. Rejects if it is broken.
        stream.cancel().catch(() => {});
        throw signal?.aborted ? failure : new ChatStreamError(failure, frames, frameReader.pendingLength);
      }
    } finally {
      trace.putMetric("frames", frames);
      trace.stop();
    }
  };

/** Without a connection it fails at once. Nothing but `abortable` ends it while it waits for a new token. */
async function loadSettings(queryClient: QueryClient): Promise<UserSettings> {
  const { queryKey } = QO.UserSettings;
  // A screen's request that waits for a connection would be joined, and the prompt would wait with it.
  if (queryClient.getQueryState(queryKey)?.fetchStatus === "paused") await queryClient.cancelQueries({ queryKey });
  try {
    const loaded = await queryClient.query({ ...QO.UserSettings, networkMode: "always", retry: false });
    return currentSettings(queryClient) ?? loaded;
  } catch (failure) {
    // Each change of a setting cancels the request.
    if (failure instanceof CancelledError) return loadSettings(queryClient);
    throw failure;
  }
}

async function openStream(request: ThreadRequest, signal?: AbortSignal): Promise<ReadableStream<Uint8Array>> {
  const headers = () => ({
    Accept: "text/event-stream",
    // Android decompresses in large chunks, so a compressed answer would arrive in jerks.
    "Accept-Encoding": "identity",
    "Content-Type": "application/json",
    "x-request-timestamp": new Date().toISOString(),
  });
  const url = `${getVexorBaseUrl()}/v2/thread/unified`;
  const body = JSON.stringify(request);
  const response = await abortable(sendAsUser(url, { method: "POST", headers, body, signal }), signal);
  if (!response.ok) throw serviceErrorFrom(await response.json().catch(() => undefined), response.status);
  if (!response.body) throw new Error("Zephal chat started without a body.");
  // Some networks, such as a hotel's, respond to every request with their own sign-in page.
  if (response.headers.get("content-type")?.startsWith("text/html"))
    throw new Error("The connection brought a web page.");
  return response.body;
}
