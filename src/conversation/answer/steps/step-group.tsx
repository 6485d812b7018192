import { memo, useState } from "react";
import { View } from "react-native";

import { useKeptState } from "../../rows/kept-state";
import { SlidingWindow } from "@/design/effects/sliding-window";
import { useText } from "@/i18n";

import type { StepMember, StepPart } from "../answer-parts";
import { Disclosure } from "./disclosure";
import { StepChain } from "./step-chain";
import { ProgressPart, ReasoningPart } from "./step-disclosures";
import { StepRail } from "./step-rail";
import { groupSummary } from "./step-titles";

/** More steps than these stand in a window. */
const FREE_STEPS = 7;
const WINDOW_HEIGHT = 190;
const ALL_OF_IT = 100_000;

export type StepGroupProps = {
  /** A name that no other group of the conversation has. */
  place: string;
  /** Steps that follow each other in an answer. */
  members: readonly StepMember[];
  isAnswering: boolean;
  hasAnswer: boolean;
};

type StepProps = Omit<StepGroupProps, "members"> & {
  part: StepPart;
  isSuperseded: boolean;
  onOpenChange: (isOpen: boolean) => void;
};

/** Drawn again only when the step itself changes, not with each word of the answer below it. */
const Step = memo(function Step({ part, isSuperseded, isAnswering, ...disclosure }: StepProps) {
  const isCurrent = isAnswering && !isSuperseded;
  return part.type === "reasoning" ? (
    <ReasoningPart part={part} active={isCurrent && part.state !== "done"} {...disclosure} />
  ) : (
    <ProgressPart part={part} active={isCurrent} isStreaming={isAnswering} {...disclosure} />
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
      {members.map(({ key, part, isSuperseded }) => (
        <Step
          key={key}
          place={`${place} ${key}`}
          part={part}
          isSuperseded={isSuperseded}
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
