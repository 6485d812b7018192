import { View } from "react-native";

import { useAcceptedVideoAspectRatio, useVideoConsentStatus } from "@/answer-content/video/consent-answers";
import { VideoAttachment } from "@/answer-content/video/video-attachment";
import { VideoConsentCard } from "@/answer-content/video/video-consent-card";
import type { MessagePart, VideoConsentPart, VideoPart } from "@/chat/parts/message-part";
import type { ThreadMessage } from "@/chat/tree/message-tree";

import { UnfoldingBody } from "./steps/unfolding-body";

/** The shape in which the user accepted an answer's video, once that has happened. */
export const useAcceptedAspectRatio = (parts: readonly MessagePart[]): string | undefined =>
  useAcceptedVideoAspectRatio(parts.findLast((part) => part.type === "video-consent")?.consent.ircid);

type VideoViewProps = { part: VideoPart; parts: readonly MessagePart[]; message: ThreadMessage };

export function VideoView({ part, parts, message }: VideoViewProps) {
  const aspectRatio = useAcceptedAspectRatio(parts) ?? message.mediaAspectRatio;
  return (
    <View className="pb-2">
      <VideoAttachment url={part.url} aspectRatio={aspectRatio} />
    </View>
  );
}

type VideoConsentViewProps = { part: VideoConsentPart; parts: readonly MessagePart[] };

/** Closes up once it is answered, so that what stands below doesn't jump. */
export function VideoConsentView({ part: { consent }, parts }: VideoConsentViewProps) {
  const status = useVideoConsentStatus(consent.ircid);
  // A video that is there was accepted before the app was started.
  const isOver = status === "hidden" || (status === "open" && parts.some(({ type }) => type === "video"));
  return (
    <UnfoldingBody isOpen={!isOver}>
      <VideoConsentCard consent={consent} />
    </UnfoldingBody>
  );
}
