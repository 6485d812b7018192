import type { en } from "@/i18n/en";
import { MEDIA_ICON_BASE_URL } from "@/platform/settings";

/** How fast a model uses up the user's quota. */
export type TokenBurn = 1 | 2 | 3;

/** A model that makes images or videos. The text model still writes the answer. */
export type MediaModel = {
  id: string;
  kind: "image" | "video";
  label: string;
  subtitleKey: keyof typeof en.models.mediaSubtitles;
  icon: string;
  tokenBurn: TokenBurn;
  isNew?: true;
};

const icon = (name: string) => `${MEDIA_ICON_BASE_URL}/cms/${name}.png`;

export const IMAGE_MODELS: readonly MediaModel[] = [
  {
    id: "bytedance/seedream-5-lite",
    kind: "image",
    label: "Seedream 5.0 Lite",
    subtitleKey: "seedream5Lite",
    icon: icon("seedance"),
    tokenBurn: 1,
    isNew: true,
  },
  {
    id: "gpt-image-2.5-medium",
    kind: "image",
    label: "GPT Image 2.5",
    subtitleKey: "gptImage2",
    icon: icon("openai"),
    tokenBurn: 1,
    isNew: true,
  },
  {
    id: "gpt-image-2-medium",
    kind: "image",
    label: "GPT Image 2",
    subtitleKey: "gptImage2",
    icon: icon("openai"),
    tokenBurn: 1,
    isNew: true,
  },
  {
    id: "google/nano-banana-2-lite",
    kind: "image",
    label: "Nano Banana 2 Lite",
    subtitleKey: "nanoBanana2Lite",
    icon: icon("nano_banana"),
    tokenBurn: 1,
    isNew: true,
  },
  {
    id: "google/nano-banana-2",
    kind: "image",
    label: "Nano Banana 2",
    subtitleKey: "nanoBanana2",
    icon: icon("nano_banana"),
    tokenBurn: 3,
    isNew: true,
  },
];

export const VIDEO_MODELS: readonly MediaModel[] = [
  {
    id: "dreamina-seedance-2-0-mini-260615",
    kind: "video",
    label: "Seedance 2.0 Mini",
    subtitleKey: "seedance2Mini",
    icon: icon("seedance"),
    tokenBurn: 1,
    isNew: true,
  },
  {
    id: "fal-ai/kling-video/v3/standard/text-to-video",
    kind: "video",
    label: "Kling V3",
    subtitleKey: "klingV3",
    icon: icon("kling_v3"),
    tokenBurn: 1,
  },
  {
    id: "fal-ai/veo3.1/fast",
    kind: "video",
    label: "Google Veo 3.1 Fast",
    subtitleKey: "veo31Fast",
    icon: icon("veo_3_1"),
    tokenBurn: 1,
  },
  {
    id: "blackforestlabs/flux-3/text-to-video",
    kind: "video",
    label: "FLUX 3",
    subtitleKey: "flux3",
    icon: icon("black_forest_labs_dark_v2"),
    tokenBurn: 2,
    isNew: true,
  },
  {
    id: "dreamina-seedance-2-0-fast-260128",
    kind: "video",
    label: "Seedance 2.0 Fast",
    subtitleKey: "seedance2Fast",
    icon: icon("seedance"),
    tokenBurn: 2,
  },
  {
    id: "dreamina-seedance-2-0-260128",
    kind: "video",
    label: "Seedance 2.0",
    subtitleKey: "seedance2",
    icon: icon("seedance"),
    tokenBurn: 2,
  },
  {
    id: "dreamina-seedance-2-5-260628",
    kind: "video",
    label: "Seedance 2.5",
    subtitleKey: "seedance25",
    icon: icon("seedance"),
    tokenBurn: 3,
    isNew: true,
  },
];

const MEDIA_MODELS = [...IMAGE_MODELS, ...VIDEO_MODELS];
/** Searched in this order, or "Nano Banana 2 Lite" would be found as "Nano Banana 2". */
const LONGEST_LABEL_FIRST = [...MEDIA_MODELS].sort((one, other) => other.label.length - one.label.length);

export const findMediaModel = (id?: string) => MEDIA_MODELS.find((model) => model.id === id);

/** The model whose label occurs in a text. */
export const findMediaModelInText = (text: string) => LONGEST_LABEL_FIRST.find(({ label }) => text.includes(label));
