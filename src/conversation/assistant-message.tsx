import { View } from "react-native";

import { MediaSkeleton } from "@/answer-content/media-skeleton";
import { findMediaModel, findMediaModelInText } from "@/models/media-models";
import type { MessagePart } from "@/chat/parts/message-part";
import type { ThreadMessage } from "@/chat/tree/message-tree";

import { AnswerActions } from "./answer/actions/answer-actions";
import { copyTextOf, hasCopyText, isMagicAnswer, partRuns, sourcesOf } from "./answer/answer-parts";
import { AssistantError } from "./answer/assistant-error";
import { ModelAttribution } from "./answer/model-attribution";
import { PART_VIEWS } from "./answer/part-views";
import { pendingMedia, stepMedia } from "./answer/pending-media";
import { ResponseLoadingSkeleton } from "./answer/response-loading";
import { useSteadyList } from "./answer/use-steady-list";
import { rowRange, segmentParts } from "./rows/segment-parts";
import { isAnswering } from "./thread-rows";

export type AssistantMessageProps = {
  message: ThreadMessage;
  /** What has arrived so far while the answer is under way, else the message's own. */
  parts: readonly MessagePart[];
  row: number;
  rowCount: number;
};

/** The media model has a field of its own in new answers; older ones only name it. */
function mediaModelOf(message: ThreadMessage, parts: readonly MessagePart[]) {
  const known = findMediaModel(message.mediaModelId);
  if (known) return known;
  const hasMedia =
    stepMedia(parts) !== undefined || parts.some((part) => part.type === "image" || part.type === "video");
  return hasMedia ? findMediaModelInText(copyTextOf(parts)) : undefined;
}

function Attribution({ message, parts }: Pick<AssistantMessageProps, "message" | "parts">) {
  return (
    <ModelAttribution
      isZephalMagic={message.zephalMagic === true || isMagicAnswer(parts)}
      mediaModel={mediaModelOf(message, parts)}
      modelId={message.modelId}
      timestamp={message.timestamp}
    />
  );
}

/** One row of an answer. */
export function AssistantMessage({ message, parts, row, rowCount }: AssistantMessageProps) {
  const isUnderWay = isAnswering(message);
  const hasFailed = message.status === "ERROR" || message.error !== undefined;
  const sources = useSteadyList(sourcesOf(parts));
  if (parts.length === 0 && !isUnderWay && !hasFailed) return null;

  const segmentation = segmentParts(parts);
  const { from, to } = rowRange(segmentation, row, rowCount);
  const isLast = row === rowCount - 1;
  const awaited = isLast ? pendingMedia(message, parts) : undefined;
  return (
    <View>
      {row === 0 && <Attribution message={message} parts={parts} />}
      {parts.length === 0 && isUnderWay && !awaited && <ResponseLoadingSkeleton />}
      {partRuns(segmentation.parts, from, to).map(({ key, kind, ...run }) => {
        const PartView = PART_VIEWS[kind];
        return (
          PartView && (
            <PartView
              key={key}
              message={message}
              parts={segmentation.parts}
              isAnswering={isUnderWay}
              sources={sources}
              {...run}
            />
          )
        );
      })}
      {awaited && <MediaSkeleton kind={awaited} aspectRatio={message.mediaAspectRatio} />}
      {isLast && hasFailed && (
        <View className="pt-3">
          <AssistantError message={message} />
        </View>
      )}
      {isLast && !isUnderWay && hasCopyText(parts) && (
        <AnswerActions message={message} parts={parts} sources={sources} />
      )}
    </View>
  );
}
