import { View } from "react-native";
import Animated, { type CSSAnimationProperties } from "react-native-reanimated";

import { MessageCostButton } from "@/answer-content/cost/message-cost-button";
import { SourcesButton } from "@/answer-content/sources/sources-button";
import type { MessagePart, SourceLink } from "@/chat/parts/message-part";
import type { ThreadMessage } from "@/chat/tree/message-tree";

import { FeedbackButton } from "./feedback-button";
import { MessageActions } from "./message-actions";

const FADE_IN = {
  animationName: { from: { opacity: 0 } },
  animationDuration: 240,
} satisfies CSSAnimationProperties;

type AnswerActionsProps = {
  message: ThreadMessage;
  parts: readonly MessagePart[];
  sources: readonly SourceLink[];
};

/** What can be done with a finished answer, and what it rests on. */
export function AnswerActions({ message, parts, sources }: AnswerActionsProps) {
  return (
    // The icons stand in line with the text; their round grounds reach beyond it.
    <Animated.View style={FADE_IN} className="-mx-2 flex-row items-center gap-1 pt-2">
      <MessageActions parts={parts} />
      <FeedbackButton message={message} parts={parts} />
      <View className="flex-1" />
      <MessageCostButton usage={message.usage} />
      <SourcesButton sources={sources} />
    </Animated.View>
  );
}
