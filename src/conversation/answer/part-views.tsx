import type { ComponentType } from "react";

import type { MessagePart, SourceLink } from "@/chat/parts/message-part";
import type { ThreadMessage } from "@/chat/tree/message-tree";
import { ChatMarkdown } from "@/markdown/chat-markdown";

import { isStepPart } from "./answer-parts";
import { formatCitations } from "./format-citations";
import { QuietSteps } from "./quiet-steps";

export type PartViewProps = {
  message: ThreadMessage;
  /** All parts of the message, long texts cut. */
  parts: readonly MessagePart[];
  /** The run of parts to draw, up to the one before `to`. */
  from: number;
  to: number;
  isAnswering: boolean;
  sources: readonly SourceLink[];
};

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

function StepsView({ parts, from, to, isAnswering }: PartViewProps) {
  return <QuietSteps parts={parts.slice(from, to).filter(isStepPart)} isBusy={isAnswering && to === parts.length} />;
}

/** Which view draws which kind of part. A kind without one draws nothing. */
export const PART_VIEWS: Partial<Record<MessagePart["type"], ComponentType<PartViewProps>>> = {
  text: TextView,
  reasoning: StepsView,
  progress: StepsView,
};
