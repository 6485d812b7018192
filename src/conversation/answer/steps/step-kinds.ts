import {
  MAGIC_PROGRESS_NAME,
  type MessagePart,
  type ProgressPart,
  type ProgressStep,
  type ProgressValue,
  type ReasoningPart,
  type SourceLink,
} from "@/chat/parts/message-part";
import type { Translate } from "@/i18n";

/** A part about the work for the answer, such as reasoning or a web search. */
export type StepPart = ReasoningPart | ProgressPart;

export const isStepPart = (part: MessagePart | undefined): part is StepPart =>
  part?.type === "reasoning" || part?.type === "progress";

const WEB_WORDS = ["web", "youtube", "reddit", "academic", "url", "serp", "source"];
const WEB_ICONS = ["GLOBE", "YOUTUBE", "SOCIAL", "ACADEMIC"];
const CHAT_WORDS = ["chat history", "searching chat", "search chat"];
const IMAGE_WORDS = ["image", "background"];

const isNamed = ({ name }: ProgressStep, words: readonly string[]) =>
  words.some((word) => name.toLowerCase().includes(word));

const isWebAddress = (text: string) => /^https?:\/\//.test(text);

const isLinkValue = (value: ProgressValue): value is SourceLink => value.type === "LINK";

export const isWebSearchStep = (step: ProgressStep): boolean =>
  step.values.some(isLinkValue) ||
  step.tags.some(isWebAddress) ||
  isNamed(step, WEB_WORDS) ||
  WEB_ICONS.includes(step.icon ?? "");

const isChatSearchStep = (step: ProgressStep): boolean => isNamed(step, CHAT_WORDS);

export const isImageStep = (step: ProgressStep): boolean => step.icon === "IMAGE" || isNamed(step, IMAGE_WORDS);

const isVideoStep = (step: ProgressStep): boolean => isNamed(step, ["video"]);

const isCraftStep = (step: ProgressStep): boolean => step.icon === "SPARKLES" || isNamed(step, ["craft"]);

export const isRunning = ({ status }: ProgressStep): boolean => status === "IN_PROGRESS";

/** Whether the part reports which model magic chose. */
export const isMagicPart = ({ name }: ProgressPart): boolean => name === MAGIC_PROGRESS_NAME;

/** The kind of media that a step makes, if any. */
export function generatesMedia(step: ProgressStep): "image" | "video" | undefined {
  if (!isNamed(step, ["generat"])) return undefined;
  if (isNamed(step, ["image"])) return "image";
  return isVideoStep(step) ? "video" : undefined;
}

/** The web sources of the steps. A citation's number is a source's position in this list. */
export const linksOf = (steps: readonly ProgressStep[]): SourceLink[] =>
  steps.flatMap((step) => step.values.filter(isLinkValue));

/** The text that a web search has searched for. */
export function searchQuery({ values, tags }: ProgressStep): string | undefined {
  const text = values.find((value) => value.type === "TEXT")?.value.trim();
  return text || tags.find((tag) => tag.trim() !== "" && !isWebAddress(tag))?.trim();
}

/** The titles of a part by the kind of its steps. If it has steps of several kinds, the first one here counts. */
const KIND_TITLES = [
  { isKind: isWebSearchStep, busy: "searchingWeb", done: "searchedWeb" },
  { isKind: isChatSearchStep, busy: "searchingChat", done: "searchedChat" },
  { isKind: isImageStep, busy: "planningImage", done: "imagePlanned" },
  { isKind: isCraftStep, busy: "craftingAnswer", done: "answerCrafted" },
  { isKind: isVideoStep, busy: "generatingVideo", done: "videoGenerated" },
] as const;

const kindOf = (part: ProgressPart) => KIND_TITLES.find(({ isKind }) => part.steps.some(isKind));

/** Whether the video of a step exists, may still come, or won't come. */
export type VideoOutcome = "making" | "made" | "missing";

export const isVideoWork = (part: StepPart): boolean =>
  part.type === "progress" && !isMagicPart(part) && kindOf(part)?.isKind === isVideoStep;

export function progressTitle(
  part: ProgressPart,
  isBusy: boolean,
  t: Translate,
  video?: VideoOutcome,
): string | undefined {
  if (isMagicPart(part)) return t("chat.assistant.zephalMagic");
  const kind = kindOf(part);
  if (video === "missing") return t("chat.cost.tools.videoGeneration");
  if (kind) return t(`chat.assistant.${isBusy ? kind.busy : kind.done}`);
  // The server names a part "flow" if it has no real name for it.
  return part.name?.trim().toLowerCase() === "flow" ? undefined : part.name || undefined;
}

const withoutDots = (name: string) => name.replace(/[.…]+$/, "");

export function busyLabel(part: ProgressPart, t: Translate): string {
  const name = progressTitle(part, true, t) ?? withoutDots(part.steps.findLast(isRunning)?.name ?? "");
  return name ? t("chat.assistant.stepBusy", { name }) : t("chat.assistant.working");
}

export function doneLabel(part: ProgressPart, t: Translate, video?: VideoOutcome): string {
  const results = linksOf(part.steps.filter(isWebSearchStep)).length;
  if (results > 0) return t("chat.assistant.searchedWebResults", { count: results });
  return progressTitle(part, false, t, video) ?? t("chat.assistant.completed");
}

/** Sums up all steps before an answer in one line. */
export function groupSummary(parts: readonly StepPart[], t: Translate): string {
  const steps = parts.flatMap((part): ProgressStep[] => (part.type === "progress" ? part.steps : []));
  const webSteps = steps.filter(isWebSearchStep);
  const results = linksOf(webSteps).length;
  const hasThought = parts.some((part) => part.type === "reasoning");
  if (webSteps.length === 0) {
    return hasThought ? t("chat.assistant.thought") : t("chat.assistant.workedThroughSteps", { count: parts.length });
  }
  const done = hasThought ? "thoughtAndSearched" : "searchedWeb";
  if (results === 0) return t(`chat.assistant.${done}`);
  return t(`chat.assistant.${hasThought ? "thoughtAndSearchedResults" : "searchedWebResults"}`, { count: results });
}
