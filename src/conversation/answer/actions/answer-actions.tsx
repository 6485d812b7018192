/*
 * Builds the row of buttons under an answer: copy and feedback on the left, cost and sources on
 * the right. The row only hands the message, its parts and its sources on to the buttons. The copy
 * button alone keeps state here, a flag that a timer resets.
 */
import Check from "lucide-react-native/icons/check";
import Copy from "lucide-react-native/icons/copy";
import { useEffect, useRef, useState } from "react";
import { View } from "react-native";
import Animated, { type CSSAnimationProperties } from "react-native-reanimated";

import { MessageCostButton } from "@/answer-content/cost/message-cost-button";
import { SourcesButton } from "@/answer-content/sources/sources-button";
import type { MessagePart, SourceLink } from "@/chat/parts/message-part";
import type { ThreadMessage } from "@/chat/tree/message-tree";
import { useText } from "@/i18n";
import { analytics } from "@/utils/analytics";
import { copyMessage } from "@/utils/copy-message";

import { copyTextOf } from "../answer-parts";
import { ActionButton } from "./action-button";
import { FeedbackButton } from "./feedback-button";

/**
 * How long the check mark stays, in milliseconds.
 */
const CONFIRMATION_MS = 1600;

/** Copies an answer. A check mark confirms it for a moment. */
function CopyButton({ parts }: { parts: readonly MessagePart[] }) {
  const t = useText();
  const [isCopied, setCopied] = useState(false);
  // In a ref, as a new timer needs no render but has to be found again by the next tap and on
  // unmount.
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Without this the timer would still fire after the answer has left the screen.
  useEffect(() => () => clearTimeout(timer.current), []);

  function copy() {
    analytics.track({ name: "copy_assistant_message" });
    copyMessage(copyTextOf(parts));
    setCopied(true);
    // A second tap starts the time anew. After taps at 0 and 1000 ms the check mark stays until
    // 2600; the first timer would have removed it at 1600.
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setCopied(false), CONFIRMATION_MS);
  }

  return (
    <ActionButton
      icon={isCopied ? Check : Copy}
      label={isCopied ? t("common.copied") : t("composer.message.copyMessage")}
      iconClassName={isCopied ? "text-foreground" : undefined}
      onPress={copy}
    />
  );
}

/**
 * Only the start is given, so the row fades from invisible to its own opacity. It plays once, when
 * the row is mounted.
 */
const FADE_IN = {
  animationName: { from: { opacity: 0 } },
  animationDuration: 240,
} satisfies CSSAnimationProperties;

/**
 * The parts are passed beside the message because copying and feedback work on them, while the
 * message itself provides the usage for the cost.
 */
type AnswerActionsProps = {
  message: ThreadMessage;
  parts: readonly MessagePart[];
  sources: readonly SourceLink[];
};

/** The row of buttons below a finished answer. */
export function AnswerActions({ message, parts, sources }: AnswerActionsProps) {
  return (
    // Lines up the icons with the text: the buttons around them are wider.
    <Animated.View style={FADE_IN} className="-mx-2 flex-row items-center gap-1 pt-2">
      <CopyButton parts={parts} />
      <FeedbackButton message={message} parts={parts} />
      <View className="flex-1" />
      <MessageCostButton usage={message.usage} />
      <SourcesButton sources={sources} />
    </Animated.View>
  );
}
