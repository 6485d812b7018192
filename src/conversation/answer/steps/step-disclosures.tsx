/*
 * Renders the foldable parts shown before an answer: reasoning text, and progress steps with their
 * web sources. Each takes its place, activity and open callback as props and spreads them into the
 * disclosure, so what is decided here is the labels, whether there is anything to unfold, and the
 * content on the rail. Progress may also count as busy because of its steps' own status.
 */
import type * as Parts from "@/chat/parts/message-part";
import { SlidingWindow } from "@/design/effects/sliding-window";
import { useText } from "@/i18n";
import { ChatMarkdown } from "@/markdown/chat-markdown";

import { Disclosure, type DisclosureProps } from "./disclosure";
import { SourcesList } from "./sources-list";
import { isRunning, isWebSearchStep, linksOf } from "./step-kinds";
import { ProgressSteps } from "./step-list";
import { StepRail } from "./step-rail";
import { busyLabel, doneLabel } from "./step-titles";

type StepProps<Part> = Pick<DisclosureProps, "place" | "active" | "hasAnswer" | "onOpenChange"> & { part: Part };

/** What the assistant thinks before it answers. */
export function ReasoningPart({ part, ...disclosure }: StepProps<Parts.ReasoningPart>) {
  const t = useText();
  // Text of nothing but white space trims to "", which disables the disclosure.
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
export function ProgressPart({
  part,
  isStreaming,
  ...disclosure
}: StepProps<Parts.ProgressPart> & {
  /** The answer is under way, and steps that run are believed. */
  isStreaming: boolean;
}) {
  const t = useText();
  // Links keep step order and repeats, so a source found by two steps is listed twice.
  const sources = linksOf(part.steps.filter(isWebSearchStep));
  // A part that is no longer active stays busy while the answer streams and a step is in progress.
  // Without isStreaming, a step left IN_PROGRESS in an ended answer would look busy forever.
  const isBusy = disclosure.active || (isStreaming && part.steps.some(isRunning));
  return (
    <Disclosure
      {...disclosure}
      active={isBusy}
      busyLabel={busyLabel(part, t)}
      label={doneLabel(part, t)}
      disabled={part.steps.length === 0}
    >
      <StepRail>
        <ProgressSteps part={part} />
        {sources.length > 0 && <SourcesList sources={sources} isSearching={isBusy} />}
      </StepRail>
    </Disclosure>
  );
}
