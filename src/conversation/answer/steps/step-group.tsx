import { memo, useState } from "react";
import { View } from "react-native";

import type { ProgressPart, ReasoningPart } from "@/chat/parts/message-part";
import { useKeptState } from "@/chat/store/kept-state";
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

type DisclosedStepProps<Part> = Pick<DisclosureProps, "place" | "active" | "hasAnswer" | "onOpenChange"> & {
  part: Part;
};

/** What the assistant thinks before it answers. */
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
          <ChatMarkdown size="compact" tone="muted" isStreaming={disclosure.active}>
            {text}
          </ChatMarkdown>
        </SlidingWindow>
      </StepRail>
    </Disclosure>
  );
}

/** What the assistant does before it answers, such as a web search with what it found. */
function ProgressStep({
  part,
  video,
  isStreaming,
  ...disclosure
}: DisclosedStepProps<ProgressPart> & {
  video?: VideoOutcome;
  /** The answer is under way, and steps that run are believed. */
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

/** More steps than these stand in a window. */
const FREE_STEPS = 7;
const WINDOW_HEIGHT = 190;
const ALL_OF_IT = 100_000;

export type StepGroupProps = {
  /** A name that no other group of the conversation has. */
  place: string;
  /** Steps that follow each other in an answer. */
  members: readonly AnswerStep[];
  isAnswering: boolean;
  hasAnswer: boolean;
};

type StepProps = Omit<StepGroupProps, "members"> & {
  part: StepPart;
  isSuperseded: boolean;
  video?: VideoOutcome;
  onOpenChange: (isOpen: boolean) => void;
};

/** Drawn again only when the step itself changes, not with each word of the answer below it. */
const Step = memo(function Step({ part, isSuperseded, isAnswering, video, ...disclosure }: StepProps) {
  const isCurrent = isAnswering && !isSuperseded;
  const isVideoBusy = video && video === "making";
  return part.type === "reasoning" ? (
    <ReasoningStep part={part} active={isCurrent && part.state !== "done"} {...disclosure} />
  ) : (
    <ProgressStep
      part={part}
      video={video}
      active={isVideoBusy ?? isCurrent}
      isStreaming={isVideoBusy ?? isAnswering}
      {...disclosure}
    />
  );
});

/** What the assistant did before it answered: step by step where the reader saw it happen, else in one line. */
export function StepGroup({ place, members, isAnswering, hasAnswer }: StepGroupProps) {
  const [wasSeenHappening] = useKeptState(`${place} live`, isAnswering);
  return wasSeenHappening || members.length === 1 ? (
    <StepStack place={place} members={members} isAnswering={isAnswering} hasAnswer={hasAnswer} />
  ) : (
    <StepSummary place={place} members={members} />
  );
}

function StepSummary({ place, members }: Pick<StepGroupProps, "place" | "members">) {
  const t = useText();
  const summary = groupSummary(
    members.map(({ part }) => part),
    t,
  );
  return (
    <Disclosure place={place} active={false} busyLabel={summary} label={summary}>
      <StepRail>
        <StepChain members={members} />
      </StepRail>
    </Disclosure>
  );
}

function StepStack({ place, members, isAnswering, hasAnswer }: StepGroupProps) {
  const [openCount, setOpenCount] = useState(0);
  const countOpen = (isOpen: boolean) => setOpenCount((count) => count + (isOpen ? 1 : -1));
  const steps = (
    <View>
      {members.map(({ key, part, isSuperseded, video }) => (
        <Step
          key={key}
          place={`${place} ${key}`}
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
  if (members.length <= FREE_STEPS) return steps;
  return (
    <SlidingWindow follow={isAnswering && openCount === 0} maxHeight={openCount === 0 ? WINDOW_HEIGHT : ALL_OF_IT}>
      {steps}
    </SlidingWindow>
  );
}
