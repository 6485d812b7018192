import { useEffect } from "react";
import { View } from "react-native";

import { VideoAttachment } from "@/answer-content/video/video-attachment";
import { VideoConsentCard } from "@/answer-content/video/video-consent-card";
import type { VideoConsentPart, VideoPart } from "@/chat/parts/message-part";
import { useChatSession } from "@/chat/store/chat-provider";
import type { ThreadMessage } from "@/chat/tree/message-tree";
import { pollForVideo } from "@/chat/turn/video-consents";
import type { VideoProposals } from "@/chat/turn/video-proposals";
import { useTextMedia, WithheldMedia } from "@/markdown/views/text-media";

import { Collapsible } from "./steps/collapsible";

type VideoViewProps = { part: VideoPart; videos: VideoProposals; message: ThreadMessage };

export function VideoView({ part, videos: { proposals }, message }: VideoViewProps) {
  const aspectRatio = proposals.find(({ video }) => video === part)?.aspectRatio ?? message.mediaAspectRatio;
  const media = useTextMedia(part.url);
  if (!media) return null;
  return (
    <View className="pb-2">
      {media.mayLoad ? (
        <VideoAttachment url={media.url} aspectRatio={aspectRatio} />
      ) : (
        <WithheldMedia media={media} kind="video" />
      )}
    </View>
  );
}

/** The question whether to make a video. It closes with an animation, so that the views below don't jump. */
export function VideoConsentView({ part, videos }: { part: VideoConsentPart; videos: VideoProposals }) {
  const question = videos.proposals.find(({ consent }) => consent.ircid === part.consent.ircid);
  const state = question?.state ?? "gone";
  const isShown = state !== "making" && state !== "made" && state !== "refused" && state !== "gone";
  return (
    <Collapsible isOpen={isShown}>
      <VideoConsentCard consent={part.consent} state={isShown ? state : undefined} />
    </Collapsible>
  );
}

/** While mounted, loads the chat until the server has added a video that was not ready when the stream ended. */
export function LateVideo() {
  const chat = useChatSession();
  useEffect(() => pollForVideo(chat), [chat]);
  return null;
}
