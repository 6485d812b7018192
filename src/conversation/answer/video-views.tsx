import { useEffect, type ReactNode } from "react";
import { View } from "react-native";

import { useTimeLeft } from "@/answer-content/video/proposal";
import { VideoAttachment } from "@/answer-content/video/video-attachment";
import { VideoConsentCard } from "@/answer-content/video/video-consent-card";
import type { MessagePart, VideoConsent, VideoConsentPart, VideoPart } from "@/chat/parts/message-part";
import { useChatSession } from "@/chat/store/chat-provider";
import type { ThreadMessage } from "@/chat/tree/message-tree";
import {
  awaitStoredVideo,
  useAcceptedVideoAspectRatio,
  useIsVideoWanted,
  useVideoConsentStatus,
} from "@/chat/turn/consent-answers";

import { isGoneOn } from "./answer-parts";
import { UnfoldingBody } from "./steps/unfolding-body";

/** The last video that an answer proposes. */
export function useProposedVideo(parts: readonly MessagePart[]) {
  const place = parts.findLastIndex(({ type }) => type === "video-consent");
  const consent = (parts[place] as VideoConsentPart | undefined)?.consent;
  const answer = useIsVideoWanted(consent?.ircid);
  const isGone = consent !== undefined && isGoneOn(parts.slice(place + 1));
  return {
    consent,
    isWanted: answer ?? isGone,
    isAsked: consent !== undefined && answer === undefined && !isGone,
    aspectRatio: useAcceptedVideoAspectRatio(consent?.ircid),
  };
}

type VideoViewProps = { part: VideoPart; parts: readonly MessagePart[]; from: number; message: ThreadMessage };

export function VideoView({ part, parts, from, message }: VideoViewProps) {
  const { aspectRatio = message.mediaAspectRatio } = useProposedVideo(parts.slice(0, from));
  return (
    <View className="pb-2">
      <VideoAttachment url={part.url} aspectRatio={aspectRatio} />
    </View>
  );
}

type VideoConsentViewProps = {
  part: VideoConsentPart;
  parts: readonly MessagePart[];
  to: number;
  message: ThreadMessage;
  isAnswering: boolean;
};

/** Closes up once it is answered, so that what stands below doesn't jump. */
export function VideoConsentView({ part: { consent }, parts, to, message, isAnswering }: VideoConsentViewProps) {
  const status = useVideoConsentStatus(consent.ircid);
  const behind = parts.slice(to);
  const isOver = {
    // Answered elsewhere, or before the app was started: the service has gone on, or is done.
    open: isGoneOn(behind) || (!isAnswering && message.usage !== undefined),
    accepted: behind.some(({ type }) => type === "video"),
    declined: false,
    hidden: true,
  }[status];
  return (
    <UnfoldingBody isOpen={!isOver}>
      <VideoConsentCard consent={consent} />
    </UnfoldingBody>
  );
}

/** Stands below a question once that can't be answered any more. */
export function AfterQuestion({ consent, children }: { consent: VideoConsent; children: ReactNode }) {
  const { timeout, timestamp } = consent;
  const timeLeft = useTimeLeft(timestamp + timeout, timeout > 0);
  return timeout > 0 && timeLeft <= 0 ? children : null;
}

/** Fetches the video of an answer whose stream has ended. */
export function LateVideo({ consent }: { consent: VideoConsent }) {
  const chat = useChatSession();
  useEffect(() => awaitStoredVideo(chat, consent), [chat, consent]);
  return null;
}
