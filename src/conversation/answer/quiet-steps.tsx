/*
 * Sums up the work before an answer in one line: the latest step in shimmering text while busy, a
 * muted total afterwards.
 */
import { View } from "react-native";

import { ShimmerText } from "@/design/effects/shimmer";
import { Text } from "@/design/text/text";
import { useText, type Translate } from "@/i18n";

import type { StepPart } from "./answer-parts";

function busyTitle(part: StepPart | undefined, t: Translate): string {
  // Uses `||` so that an empty step name falls back to the name of the part. If that is empty too,
  // the title is the one for thinking.
  const step = part?.type === "progress" ? part.steps.at(-1)?.name || part.name : undefined;
  return step ? t("chat.assistant.stepBusy", { name: step }) : t("chat.assistant.thinking");
}

function settledTitle(parts: readonly StepPart[], t: Translate): string {
  // Only progress parts count: two of them with 2 and 3 steps give 5, however many other parts
  // there are.
  const steps = parts.reduce((count, part) => count + (part.type === "progress" ? part.steps.length : 0), 0);
  return steps > 0 ? t("chat.assistant.workedThroughSteps", { count: steps }) : t("chat.assistant.thought");
}

/** What the assistant does before it answers, in one line. */
export function QuietSteps({ parts, isBusy }: { parts: readonly StepPart[]; isBusy: boolean }) {
  const t = useText();
  return (
    <View className="self-start py-1">
      {isBusy ? (
        <ShimmerText variant="footnote">{busyTitle(parts.at(-1), t)}</ShimmerText>
      ) : (
        <Text variant="footnote" tone="muted" className="opacity-70">
          {settledTitle(parts, t)}
        </Text>
      )}
    </View>
  );
}
