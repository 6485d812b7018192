import type { ThreadEvents, TurnUsage } from "../../src/api/generated/types.gen.ts";
import { Refusal } from "../api.ts";
import { longText } from "../texts/long.ts";
import { craft, everyday, pictures, products, services, sourced, text, type Turn } from "./answers.ts";
import type { AnswerPart } from "./parts.ts";
import { refusedVideo, video } from "./video-answer.ts";
import type { WireOptions } from "./wire.ts";

export type Scenario = WireOptions & {
  /** They choose this answer when they stand alone in the prompt or in a part of it, or before "answer". */
  words: string;
  /** Other prompts that mean the same. */
  alsoFor?: RegExp;
  answer: (turn: Turn) => Iterable<AnswerPart> | AsyncIterable<AnswerPart>;
  /** In comparison with ordinary writing. */
  speed?: number;
  tools?: TurnUsage["tools"];
  ad?: (turn: Turn) => ThreadEvents["ad"]["ad"];
  /** The request itself is refused. */
  fails?: Refusal;
  /** The answer ends with an error of this kind. */
  refuses?: ThreadEvents["error"];
  expiresToken?: boolean;
  /** It is written to its end, whether or not somebody still reads it. */
  outlivesReader?: boolean;
  /** After so many characters the answer stops within a frame, or the connection is lost. */
  ending?: { after: number; by: "cut" | "loss" };
};

const PLAIN: Scenario = { words: "plain", answer: everyday };
const SCENARIOS: readonly Scenario[] = [
  { words: "echo", answer: ({ prompt }) => [text(prompt.replace(/^\s*echo\W\s*/i, ""))] },
  PLAIN,
  { words: "slow", answer: everyday, speed: 0.12 },
  { words: "very long", answer: () => [text(longText(100_000))], speed: 15 },
  { words: "long", answer: () => [text(longText(20_000))], speed: 6 },
  {
    words: "refused video",
    answer: refusedVideo,
    refuses: { message: "The prompt was refused.", type: "FAL_CONTENT_POLICY_VIOLATION" },
  },
  {
    words: "refusal",
    answer: () => [text("I would like to help, but")],
    refuses: { message: "The model refused this request.", type: "LLM_CALL_REFUSAL" },
  },
  { words: "failure", answer: everyday, fails: new Refusal(500, "INTERNAL_ERROR", "The model is not available.") },
  { words: "limit", answer: everyday, fails: new Refusal(429, "RATE_LIMITED", "Too many requests.") },
  { words: "cut", answer: everyday, ending: { after: 200, by: "cut" } },
  { words: "network gone", answer: everyday, ending: { after: 200, by: "loss" } },
  { words: "expired token", answer: everyday, expiresToken: true },
  { words: "crlf", answer: everyday, lineEnd: "\r\n", isSliced: true },
  { words: "chunks", answer: everyday, isSliced: true },
  {
    words: "sources",
    alsoFor: /\bsearch the web\b|\bwith sources\b|\bheat pumps?\b/i,
    answer: sourced,
    tools: { web_search_tool: { queries: 2, calls: 2, models: [] } },
  },
  {
    words: "products",
    alsoFor: /\b(backpack|rucksack)s?\b/i,
    answer: products,
    ad: ({ origin }) => ({
      title: "See more, carry less",
      adText: "Lightweight gear for weekends outside. Free returns within 60 days.",
      brandName: "Trail & Tent",
      brandImage: `${origin}/content/pictures/noon.png`,
      favicon: `${origin}/content/favicon/faviconV2?url=http://trail.example.com`,
      url: "https://trail.example.com",
      clickUrl: "https://trail.example.com/weekend",
      campaignId: "weekend-1",
    }),
  },
  { words: "services", alsoFor: /\b(bike|bicycle) repair/i, answer: services },
  {
    words: "video",
    alsoFor: /\bvideos? of\b|\b(make|create|generate|film)\b.*\bvideos?\b/i,
    answer: video,
    outlivesReader: true,
    tools: { video_generation_tool: { queries: 20, calls: 1, models: ["fal-ai/veo3.1/fast"] } },
  },
  {
    words: "image",
    alsoFor: /^(please )?(draw|paint)\b|\b(pictures?|images?|illustration) of\b/i,
    answer: pictures,
    tools: { image_generation_tool: { queries: 4, calls: 1, models: ["google/nano-banana-2"] } },
  },
  {
    words: "craft",
    alsoFor: /\b(diagram|flow ?chart|web ?page|website|(make|build|create) (me )?an? (\w+ )?(app|page|calculator))\b/i,
    answer: craft,
    tools: { craft_tool: { queries: 1, calls: 1, models: [] } },
  },
];

function asksFor({ words, alsoFor }: Scenario, prompt: string): boolean {
  const alone = String.raw`(^|[,:;.!?]\s*)${words}(?=\s*($|[,:;.!?]|please\b))`;
  return (
    new RegExp(String.raw`${alone}|\b${words} (answer|text)\b`, "i").test(prompt) || Boolean(alsoFor?.test(prompt))
  );
}

export const chooseScenario = (prompt: string): Scenario =>
  SCENARIOS.find((scenario) => asksFor(scenario, prompt)) ?? PLAIN;
