import { useState } from "react";
import { View } from "react-native";
import { shallow } from "zustand/vanilla/shallow";

import { FailureBoundary } from "@/answer-content/failure-boundary";
import { MediaSkeleton } from "@/answer-content/media-skeleton";
import { SponsoredAd } from "@/answer-content/sponsored/sponsored-ad";
import { getTextFromParts, type MessagePart } from "@/chat/parts/message-part";
import { hasContent, isAnswering, type ThreadMessage } from "@/chat/tree/message-tree";
import { useVideoProposals } from "@/chat/turn/video-consents";
import { isBeingMade } from "@/chat/turn/video-proposals";
import { findMediaModel, findMediaModelInText } from "@/models/media-models";

import { AnswerActions } from "./answer/actions/answer-actions";
import { hasCopyText, isMagicAnswer, groupParts, pendingMedia, sourcesOf, stepMedia } from "./answer/answer-parts";
import { AssistantError, ResponseLoadingSkeleton } from "./answer/answer-state";
import { ModelAttribution } from "./answer/model-attribution";
import { AnswerPart } from "./answer/part-views";
import { LateVideo } from "./answer/video-views";
import { rowRange, segmentParts } from "./rows/segment-parts";
import type { ThreadRow } from "./rows/thread-rows";

/** Returns the same array until an entry changes, so that the views that get it aren't rendered again. */
function useStableList<Entry>(list: readonly Entry[]): readonly Entry[] {
  const [stable, setStable] = useState(list);
  if (shallow(stable, list)) return stable;
  setStable(list);
  return list;
}

type AssistantMessageProps = Omit<ThreadRow, "key"> & {
  /** The message's parts, or while the answer is being generated, those that have arrived. */
  parts: readonly MessagePart[];
};

/** Old answers on the server have no `mediaModelId`, but their text names the model. */
function mediaModelOf(message: ThreadMessage, parts: readonly MessagePart[]) {
  const known = findMediaModel(message.mediaModelId);
  if (known) return known;
  const hasMedia =
    stepMedia(parts) !== undefined || parts.some((part) => part.type === "image" || part.type === "video");
  return hasMedia ? findMediaModelInText(getTextFromParts(parts)) : undefined;
}

function Attribution({ message, parts }: Pick<AssistantMessageProps, "message" | "parts">) {
  return (
    <ModelAttribution
      isMagic={message.isMagic === true || isMagicAnswer(parts)}
      mediaModel={mediaModelOf(message, parts)}
      modelId={message.modelId}
      timestamp={message.timestamp}
    />
  );
}

/** One row of an answer. */
export function AssistantMessage({ message, parts, index, rowCount }: AssistantMessageProps) {
  const isGrowing = isAnswering(message);
  const [hasGrown, setGrown] = useState(isGrowing);
  if (isGrowing && !hasGrown) setGrown(true);
  const isEmpty = !hasContent({ ...message, parts });
  const videos = useVideoProposals(message, parts);
  const isWithoutVideo = videos.proposals.some(({ state }) => state === "refused") && !hasCopyText(parts);
  const hasFailed =
    !isGrowing && (message.status === "ERROR" || message.error !== undefined || isEmpty || isWithoutVideo);
  const sources = useStableList(sourcesOf(parts));

  const segmentation = segmentParts(parts);
  const { from, to } = rowRange(segmentation, index, rowCount);
  const isLast = index === rowCount - 1;
  const awaited = isLast ? pendingMedia(message, parts, videos) : [];
  // While the user decides on a video or waits for it, a lost connection is no failure: the server still makes it.
  const isVideoPending = videos.proposals.some((question) => question.state === "asked" || isBeingMade(question));
  return (
    <View>
      {index === 0 && <Attribution message={message} parts={parts} />}
      {parts.length === 0 && isGrowing && awaited.length === 0 && <ResponseLoadingSkeleton />}
      {groupParts(segmentation.parts, from, to).map(({ key, ...run }) => (
        <FailureBoundary key={key} content={segmentation.parts[run.to - 1]}>
          <AnswerPart
            message={message}
            parts={segmentation.parts}
            isAnswering={isGrowing}
            videos={videos}
            sources={sources}
            {...run}
          />
        </FailureBoundary>
      ))}
      {awaited.map(({ key, ...media }) => (
        <MediaSkeleton key={key} {...media} />
      ))}
      {isLast && videos.isUnfinished && <LateVideo />}
      {isLast && hasFailed && !isVideoPending && (
        <View className="pt-3">
          <AssistantError message={message} isNew={hasGrown} />
        </View>
      )}
      {isLast && !isGrowing && hasCopyText(parts) && (
        <FailureBoundary content={message}>
          <AnswerActions message={message} parts={parts} sources={sources} />
        </FailureBoundary>
      )}
      {isLast && !isGrowing && message.ad && (
        <FailureBoundary content={message.ad}>
          <SponsoredAd ad={message.ad} />
        </FailureBoundary>
      )}
    </View>
  );
}
