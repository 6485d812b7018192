import { memo, useState } from "react";
import { View } from "react-native";

import type { ProgressPart, ReasoningPart } from "@/chat/parts/message-part";
import { useRowState } from "@/chat/store/row-states";
import { SlidingWindow } from "@/design/effects/sliding-window";
import { useText } from "@/i18n";
import { ChatMarkdown } from "@/markdown/chat-markdown";

import type { AnswerStep } from "../answer-parts";
import { Disclosure, StepRail, type DisclosureProps } from "./disclosure";
import { StepChain } from "./step-chain";
import { ProgressSteps, SourcesList } from "./step-content";
import {
  busyLabel,
  doneLabel,
  groupSummary,
  isRunning,
  isWebSearchStep,
  linksOf,
  type StepPart,
  type VideoOutcome,
} from "./step-kinds";

type DisclosedStepProps<Part> = Pick<DisclosureProps, "stateKey" | "active" | "hasAnswer" | "onOpenChange"> & {
  part: Part;
};

/** The assistant's reasoning before it answers. */
function ReasoningStep({ part, ...disclosure }: DisclosedStepProps<ReasoningPart>) {
  const t = useText();
  const text = part.text.trim();
  return (
    <Disclosure
      {...disclosure}
      busyLabel={t("chat.assistant.thinking")}
      label={t("chat.assistant.thought")}
      disabled={text === ""}
    >
      <StepRail>
        <SlidingWindow follow={disclosure.active}>
          {/* The answer may have been stopped within the reasoning. */}
          <ChatMarkdown size="compact" tone="muted" isStreaming={disclosure.active} isCut={!disclosure.active}>
            {text}
          </ChatMarkdown>
        </SlidingWindow>
      </StepRail>
    </Disclosure>
  );
}

/** Something that the assistant does before it answers, such as a web search, with its results. */
function ProgressStep({
  part,
  video,
  isStreaming,
  ...disclosure
}: DisclosedStepProps<ProgressPart> & {
  video?: VideoOutcome;
  /** The answer is being generated. Only then can a step be running, whatever its status says. */
  isStreaming: boolean;
}) {
  const t = useText();
  const sources = linksOf(part.steps.filter(isWebSearchStep));
  const isBusy = disclosure.active || (isStreaming && part.steps.some(isRunning));
  return (
    <Disclosure
      {...disclosure}
      active={isBusy}
      busyLabel={busyLabel(part, t)}
      label={doneLabel(part, t, video)}
      disabled={part.steps.length === 0}
    >
      <StepRail>
        <ProgressSteps part={part} />
        {sources.length > 0 && <SourcesList sources={sources} isSearching={isBusy} />}
      </StepRail>
    </Disclosure>
  );
}

/** More steps than these are shown in a scroll view. */
const MAX_FREE_STEPS = 7;
const WINDOW_HEIGHT = 190;
const UNLIMITED_HEIGHT = 100_000;

export type StepGroupProps = {
  /** Unique in the conversation. The state of the group is kept under it while its row is off screen. */
  stateKey: string;
  /** Steps that follow each other in an answer. */
  steps: readonly AnswerStep[];
  isAnswering: boolean;
  hasAnswer: boolean;
};

type StepProps = Omit<StepGroupProps, "steps"> & {
  part: StepPart;
  isSuperseded: boolean;
  video?: VideoOutcome;
  onOpenChange: (isOpen: boolean) => void;
};

/** Memoized, so that it isn't rendered again with each update of the text below it. */
const Step = memo(function Step({ part, isSuperseded, isAnswering, video, ...disclosure }: StepProps) {
  const isCurrent = isAnswering && !isSuperseded;
  return part.type === "reasoning" ? (
    <ReasoningStep part={part} active={isCurrent && part.state !== "done"} {...disclosure} />
  ) : (
    <ProgressStep
      part={part}
      video={video}
      active={video ? video === "making" : isCurrent}
      isStreaming={video ? video === "making" : isAnswering}
      {...disclosure}
    />
  );
});

/**
 * What the assistant did before it answered. An answer that was generated on this screen keeps one line for each step,
 * so that the lines don't vanish at its end. Stored answers have one line for all steps.
 */
export function StepGroup({ stateKey, steps, isAnswering, hasAnswer }: StepGroupProps) {
  const [wasLive] = useRowState(`${stateKey} live`, isAnswering);
  return wasLive || steps.length === 1 ? (
    <StepList stateKey={stateKey} steps={steps} isAnswering={isAnswering} hasAnswer={hasAnswer} />
  ) : (
    <StepSummary stateKey={stateKey} steps={steps} />
  );
}

function StepSummary({ stateKey, steps }: Pick<StepGroupProps, "stateKey" | "steps">) {
  const t = useText();
  const summary = groupSummary(
    steps.map(({ part }) => part),
    t,
  );
  return (
    <Disclosure stateKey={stateKey} active={false} busyLabel={summary} label={summary}>
      <StepRail>
        <StepChain steps={steps} />
      </StepRail>
    </Disclosure>
  );
}

function StepList({ stateKey, steps, isAnswering, hasAnswer }: StepGroupProps) {
  const [openCount, setOpenCount] = useState(0);
  const countOpen = (isOpen: boolean) => setOpenCount((count) => count + (isOpen ? 1 : -1));
  const list = (
    <View>
      {steps.map(({ key, part, isSuperseded, video }) => (
        <Step
          key={key}
          stateKey={`${stateKey} ${key}`}
          part={part}
          isSuperseded={isSuperseded}
          video={video}
          isAnswering={isAnswering}
          hasAnswer={hasAnswer}
          onOpenChange={countOpen}
        />
      ))}
    </View>
  );
  if (steps.length <= MAX_FREE_STEPS) return list;
  return (
    <SlidingWindow
      follow={isAnswering && openCount === 0}
      maxHeight={openCount === 0 ? WINDOW_HEIGHT : UNLIMITED_HEIGHT}
    >
      {list}
    </SlidingWindow>
  );
}
