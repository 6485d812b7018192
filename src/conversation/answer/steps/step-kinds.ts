import {
  MAGIC_PROGRESS_NAME,
  type ProgressPart,
  type ProgressStep,
  type ProgressValue,
  type SourceLink,
} from "@/chat/parts/message-part";

const WEB_WORDS = ["web", "youtube", "reddit", "academic", "url", "serp", "source"];
const WEB_ICONS = ["GLOBE", "YOUTUBE", "SOCIAL", "ACADEMIC"];
const CHAT_WORDS = ["chat history", "searching chat", "search chat"];
const IMAGE_WORDS = ["image", "background"];

const isNamed = ({ name }: ProgressStep, words: readonly string[]) =>
  words.some((word) => name.toLowerCase().includes(word));

export const isWebAddress = (text: string) => /^https?:\/\//.test(text);

export const isLinkValue = (value: ProgressValue): value is SourceLink => value.type === "LINK";

export const isWebSearchStep = (step: ProgressStep): boolean =>
  step.values.some(isLinkValue) ||
  step.tags.some(isWebAddress) ||
  isNamed(step, WEB_WORDS) ||
  WEB_ICONS.includes(step.icon ?? "");

export const isChatSearchStep = (step: ProgressStep): boolean => isNamed(step, CHAT_WORDS);

export const isImageStep = (step: ProgressStep): boolean => step.icon === "IMAGE" || isNamed(step, IMAGE_WORDS);

export const isVideoStep = (step: ProgressStep): boolean => isNamed(step, ["video"]);

export const isCraftStep = (step: ProgressStep): boolean => step.icon === "SPARKLES" || isNamed(step, ["craft"]);

export const isRunning = ({ status }: ProgressStep): boolean => status === "IN_PROGRESS";

/** Whether the part reports the automatic choice of a model. */
export const isMagicPart = ({ name }: ProgressPart): boolean => name === MAGIC_PROGRESS_NAME;

/** What a step makes for the answer, if it does. */
export function generatesMedia(step: ProgressStep): "image" | "video" | undefined {
  if (!isNamed(step, ["generat"])) return undefined;
  if (isNamed(step, ["image"])) return "image";
  return isVideoStep(step) ? "video" : undefined;
}

/** The web sources of some steps, in the order in which citations count them. */
export const linksOf = (steps: readonly ProgressStep[]): SourceLink[] =>
  steps.flatMap((step) => step.values.filter(isLinkValue));

/** What a web search looked for. */
export function searchQuery({ values, tags }: ProgressStep): string | undefined {
  const text = values.find((value) => value.type === "TEXT")?.value.trim();
  return text || tags.find((tag) => tag.trim() !== "" && !isWebAddress(tag))?.trim();
}
