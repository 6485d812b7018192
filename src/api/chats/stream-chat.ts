import { startTrace } from "@/platform/kits/performance";
import { abortable } from "@/utils/abortable";

import { getVexorBaseUrl } from "../addresses";
import { ChatStreamError, serviceErrorFrom } from "../errors";
import type { ThreadRequest, UserSettings } from "../generated/types.gen";
import { getV2UserSettings } from "../operations";
import { sendAsUser } from "../send-as-user";
import { FrameReader, type StreamFrame } from "./stream-frame";
import { buildThreadRequest, type ChatTurnInput } from "./thread-request";

/**
 * Sends one prompt and hands on every event of its answer as it arrives. Fails with a `ServiceError` when the
 * service refuses, with a `ChatStreamError` when the stream breaks, and with the abort's own failure once aborted.
 * `onReceived` is called once the service has taken the prompt; until then it may know nothing of it.
 */
export async function streamChat(
  input: ChatTurnInput | Promise<ChatTurnInput>,
  onEvent: (frame: StreamFrame) => void,
  signal?: AbortSignal,
  onReceived?: () => void,
): Promise<void> {
  // Asked for anew each time: they may have been changed on another device. On a dead network the call may wait for a
  // new token, which takes as long as the sign-in service likes.
  const [turn, settings] = await abortable(Promise.all([input, getUserSettings(signal)]), signal);
  const request = buildThreadRequest(turn, settings);
  const trace = startTrace("chat_stream", { model: turn.model });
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
      for (let piece = await stream.read(); !piece.done; piece = await stream.read()) frameReader.push(piece.value);
      frameReader.end();
    } catch (failure) {
      // Nobody reads on, so the connection need not stay open; a broken one can't be closed.
      stream.cancel().catch(() => {});
      throw signal?.aborted ? failure : new ChatStreamError(failure, frames, frameReader.pendingLength);
    }
  } finally {
    trace.putMetric("frames", frames);
    trace.stop();
  }
}

async function getUserSettings(signal?: AbortSignal): Promise<UserSettings> {
  const { data } = await getV2UserSettings({ signal, throwOnError: true });
  return data.data;
}

async function openStream(request: ThreadRequest, signal?: AbortSignal): Promise<ReadableStream<Uint8Array>> {
  const headers = () => ({
    Accept: "text/event-stream",
    // Android unpacks some encodings only in large pieces, and the answer would come in jerks.
    "Accept-Encoding": "identity",
    "Content-Type": "application/json",
    "x-request-timestamp": new Date().toISOString(),
  });
  const url = `${getVexorBaseUrl()}/v2/thread/unified`;
  const body = JSON.stringify(request);
  const response = await abortable(sendAsUser(url, { method: "POST", headers, body, signal }), signal);
  if (!response.ok) throw serviceErrorFrom(await response.json().catch(() => undefined), response.status);
  if (!response.body) throw new Error("Zephal chat started without a body.");
  // A hotel's network answers everything with its sign-in page.
  if (response.headers.get("content-type")?.startsWith("text/html"))
    throw new Error("The connection brought a web page.");
  return response.body;
}
