import type { MediaKind } from "@/answer-content/media-size";
import { findMediaModel } from "@/models/media-models";
import type { MessagePart } from "@/chat/parts/message-part";
import type { ThreadMessage } from "@/chat/tree/message-tree";

import { isAnswering } from "../thread-rows";
import { generatesMedia } from "./steps/step-kinds";

/** What an answer's steps say that they make. */
export const stepMedia = (parts: readonly MessagePart[]): MediaKind | undefined =>
  parts
    .flatMap((part) => (part.type === "progress" ? part.steps : []))
    .map(generatesMedia)
    .find((kind) => kind !== undefined);

const MEDIA_PARTS: readonly MessagePart["type"][] = ["image", "video", "video-consent"];

/** The picture or video that an answer is still making. One that waits for the user's consent isn't being made yet. */
export function pendingMedia(message: ThreadMessage, parts: readonly MessagePart[]): MediaKind | undefined {
  if (!isAnswering(message) || parts.some(({ type }) => MEDIA_PARTS.includes(type))) return undefined;
  return stepMedia(parts) ?? findMediaModel(message.mediaModelId)?.kind;
}
