import type { ProductResult, ServiceResult } from "@/api/result-schemas";

/** A web source of an answer. */
export type SourceLink = {
  type: "LINK";
  url: string;
  title: string;
  description?: string;
};

export type FileValue = {
  type: "FILE";
  title: string;
  ext: string;
};

/** A value of any other type; the server sends "TEXT". */
export type TextValue = {
  type: "TEXT";
  value: string;
};

export type ProgressValue = SourceLink | FileValue | TextValue;

/** A step as the server sends it, with valid `name`, `tags` and `values`. */
export type ProgressStep = {
  id?: string;
  index?: number;
  name: string;
  icon?: string;
  /** "IN_PROGRESS" while the step runs. */
  status?: string;
  tags: string[];
  values: ProgressValue[];
};

export type CraftType =
  "application/craft.code" | "application/craft.mermaid" | "application/craft.react" | "text/html";

/** Generated code, a diagram, an app or a web page. */
export type Craft = {
  content: string;
  identifier: string;
  language?: string;
  status: "pending" | "done";
  title: string;
  type: CraftType;
};

/** A proposed video that waits for the user's consent. Durations are in seconds, costs per second of video. */
export type VideoConsent = {
  ircid: string;
  prompt: string;
  defaultDuration: number;
  durations: number[];
  defaultAspectRatio: string;
  aspectRatios: string[];
  supportsAudio: boolean;
  creditCostWithAudio: number;
  creditCostWithoutAudio: number;
  /** In milliseconds, counted from the timestamp. */
  timeout: number;
  timestamp: number;
};

export type TextPart = {
  type: "text";
  text: string;
};

export type ReasoningPart = {
  type: "reasoning";
  id: string;
  state: "streaming" | "done";
  text: string;
};

export type ProgressPart = {
  type: "progress";
  name?: string;
  icon?: string;
  metadata?: { model?: string; [field: string]: unknown };
  steps: ProgressStep[];
};

export type ImagePart = {
  type: "image";
  url: string;
  alt?: string;
  width?: number;
  height?: number;
};

export type VideoPart = {
  type: "video";
  url: string;
};

export type VideoConsentPart = {
  type: "video-consent";
  consent: VideoConsent;
};

export type CraftPart = {
  type: "craft";
  craft: Craft;
};

export type ProductsPart = {
  type: "products";
  id?: string;
  products: ProductResult[];
  /** The time at which the result was complete. Missing in saved answers. */
  receivedAt?: number;
};

export type ServicesPart = {
  type: "services";
  id?: string;
  options: ServiceResult[];
  /** The time at which the result was complete. Missing in saved answers. */
  receivedAt?: number;
};

/** A part of a message with a view of its own. Parts are never mutated, so the same object means no change. */
export type MessagePart =
  | TextPart
  | ReasoningPart
  | ProgressPart
  | ImagePart
  | VideoPart
  | VideoConsentPart
  | CraftPart
  | ProductsPart
  | ServicesPart;

/** The name of the progress part with the model that magic chose. */
export const MAGIC_PROGRESS_NAME = "Zephal Magic";

export const isTextPart = (part: MessagePart): part is TextPart => part.type === "text";

/** The joined text of a message's text parts. */
export function getTextFromParts(parts: readonly MessagePart[]): string {
  return parts
    .filter(isTextPart)
    .map((part) => part.text)
    .join("");
}
