import type { ComponentType } from "react";
import { View } from "react-native";

import type { MessagePart } from "@/chat/parts/message-part";
import { ChatMarkdown } from "@/markdown/chat-markdown";

import { lastAnswerIndex, stepMembers } from "./answer-parts";
import { formatCitations } from "./format-citations";
import { ImagesView } from "./images-view";
import type { PartViewProps } from "./part-view";
import { StepGroup } from "./steps/step-group";

function TextView({ parts, from, isAnswering, sources }: PartViewProps) {
  const part = parts[from];
  if (part?.type !== "text" || part.text === "") return null;
  const isStreaming = isAnswering && from === parts.length - 1;
  return (
    <ChatMarkdown
      isStreaming={isStreaming}
      isContinued={parts[from - 1]?.type === "text"}
      citations={sources.map((source) => source.url)}
    >
      {formatCitations(part.text, { sources, isStreaming })}
    </ChatMarkdown>
  );
}

function StepsView({ message, parts, from, to, isAnswering }: PartViewProps) {
  const members = stepMembers(parts, from, to);
  return (
    <View className="pb-1.5">
      <StepGroup
        place={`${message.id} ${members[0]?.key}`}
        members={members}
        isAnswering={isAnswering}
        hasAnswer={lastAnswerIndex(parts) >= 0}
      />
    </View>
  );
}

/** Which view draws which kind of part. A kind without one draws nothing. */
export const PART_VIEWS: Partial<Record<MessagePart["type"], ComponentType<PartViewProps>>> = {
  text: TextView,
  image: ImagesView,
  reasoning: StepsView,
  progress: StepsView,
};
