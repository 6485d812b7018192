/*
 * Turns progress parts into the one-line labels of the steps before an answer. A title comes from
 * the magic name, then the kind of the steps, then the part's own name; the busy and done labels
 * add their own fallbacks where that gives undefined. The group summary skips titles and looks
 * only at web searches, reasoning and the number of parts.
 */
import type { ProgressPart, ProgressStep } from "@/chat/parts/message-part";
import type { Translate } from "@/i18n";

import type { StepPart } from "../answer-parts";
import {
  isChatSearchStep,
  isCraftStep,
  isImageStep,
  isMagicPart,
  isRunning,
  isVideoStep,
  isWebSearchStep,
  linksOf,
} from "./step-kinds";

/** The first kind that a part has a step of names the part. */
const KIND_TITLES = [
  { isKind: isWebSearchStep, busy: "searchingWeb", done: "searchedWeb" },
  { isKind: isChatSearchStep, busy: "searchingChat", done: "searchedChat" },
  { isKind: isImageStep, busy: "planningImage", done: "imagePlanned" },
  { isKind: isCraftStep, busy: "craftingAnswer", done: "answerCrafted" },
  { isKind: isVideoStep, busy: "generatingVideo", done: "videoGenerated" },
] as const;

export function progressTitle(part: ProgressPart, isBusy: boolean, t: Translate): string | undefined {
  if (isMagicPart(part)) return t("chat.assistant.zephalMagic");
  // The order of the table decides, not that of the steps: an image step followed by a web search
  // is titled as a search.
  const kind = KIND_TITLES.find(({ isKind }) => part.steps.some(isKind));
  if (kind) return t(`chat.assistant.${isBusy ? kind.busy : kind.done}`);
  // The service calls a part "flow" that has no name of its own.
  return part.name?.trim().toLowerCase() === "flow" ? undefined : part.name || undefined;
}

/**
 * Strips only the end, as the busy text brings its own ellipsis: "Reading page..." becomes
 * "Reading page" and is shown as "Reading page…".
 */
const withoutDots = (name: string) => name.replace(/[.…]+$/, "");

export function busyLabel(part: ProgressPart, t: Translate): string {
  // Of several running steps the latest gives its name. If none runs, the name is "" and the
  // general working label is used.
  const name = progressTitle(part, true, t) ?? withoutDots(part.steps.findLast(isRunning)?.name ?? "");
  return name ? t("chat.assistant.stepBusy", { name }) : t("chat.assistant.working");
}

export function doneLabel(part: ProgressPart, t: Translate): string {
  const results = linksOf(part.steps.filter(isWebSearchStep)).length;
  // Comes before the title, so found links replace even the magic title once the part is done.
  if (results > 0) return t("chat.assistant.searchedWebResults", { count: results });
  return progressTitle(part, false, t) ?? t("chat.assistant.completed");
}

/** What all steps before an answer have done, in one line. */
export function groupSummary(parts: readonly StepPart[], t: Translate): string {
  const steps = parts.flatMap((part): ProgressStep[] => (part.type === "progress" ? part.steps : []));
  const webSteps = steps.filter(isWebSearchStep);
  const results = linksOf(webSteps).length;
  const hasThought = parts.some((part) => part.type === "reasoning");
  if (webSteps.length === 0) {
    // Counts parts, not steps: parts with two steps and one step give 2.
    return hasThought ? t("chat.assistant.thought") : t("chat.assistant.workedThroughSteps", { count: parts.length });
  }
  const done = hasThought ? "thoughtAndSearched" : "searchedWeb";
  if (results === 0) return t(`chat.assistant.${done}`);
  return t(`chat.assistant.${hasThought ? "thoughtAndSearchedResults" : "searchedWebResults"}`, { count: results });
}
