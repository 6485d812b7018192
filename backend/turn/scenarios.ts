/*
 * Decides from the prompt alone which answer is given and how its delivery deviates: in speed,
 * chunks, line ends, errors or a broken connection. The list is searched from the top, and the
 * first entry that asksFor accepts wins. The entries are plain data that no turn changes. What
 * depends on a turn is worked out by the functions in them, which get the turn as their argument.
 */
import type { ThreadEvents, TurnUsage } from "../../src/api/generated/types.gen.ts";
import { HttpError } from "../api.ts";
import { longText } from "../texts/long.ts";
import { craft, everydayAnswer, pictures, products, services, sourced, text, type Turn } from "./answers.ts";
import type { EventStreamOptions } from "./event-stream.ts";
import type { AnswerPart } from "./parts.ts";
import { refusedVideo, video } from "./video-answer.ts";

/**
 * Includes the stream options, so a scenario can be passed to openEventStream as it is.
 */
export type Scenario = EventStreamOptions & {
  /** Chooses this scenario alone ("slow", "videos"), set off in a prompt ("Tides, slow please") or in "a slow answer". */
  keyword: string;
  /** Other prompts that choose it. */
  alsoFor?: RegExp;
  /**
   * May be asynchronous, so that an answer can pause between two parts, as a video does until the
   * user has replied.
   */
  answer: (turn: Turn) => Iterable<AnswerPart> | AsyncIterable<AnswerPart>;
  /** A factor: 2 is twice as fast as usual. */
  speed?: number;
  /**
   * Added to the model's own entry when the usage is counted. The 2 queries for sources come on
   * top of those for the model.
   */
  tools?: TurnUsage["tools"];
  /**
   * A function, because the addresses of the pictures need the origin from the turn. An answer
   * that ends with an error event gets no ad.
   */
  ad?: (turn: Turn) => ThreadEvents["ad"]["ad"];
  /** The error that the request gets instead of an answer. */
  httpError?: HttpError;
  /** The error event that the answer ends with. */
  errorEvent?: ThreadEvents["error"];
  /**
   * The first request for an answer gets a 401, and a repeated one with the same answer id goes
   * through.
   */
  expiresToken?: boolean;
  /** The answer is completed even if the client disconnects. */
  continuesAfterDisconnect?: boolean;
  /** After this many characters the response ends within a frame, or the connection breaks. */
  ending?: { after: number; by: "cut" | "loss" };
};

const PLAIN: Scenario = { keyword: "plain", answer: everydayAnswer };
/**
 * Order matters. "A very long answer" also fits the keyword "long", so "very long" has to come
 * first. Echo leads the list, or "echo: slow" would choose the slow answer.
 */
const SCENARIOS: readonly Scenario[] = [
  { keyword: "echo", answer: ({ prompt }) => [text(prompt.replace(/^\s*echo\W\s*/i, ""))] },
  PLAIN,
  { keyword: "slow", answer: everydayAnswer, speed: 0.12 },
  { keyword: "very long", answer: () => [text(longText(100_000))], speed: 15 },
  { keyword: "long", answer: () => [text(longText(20_000))], speed: 6 },
  {
    keyword: "refused video",
    answer: refusedVideo,
    errorEvent: { message: "The prompt was refused.", type: "FAL_CONTENT_POLICY_VIOLATION" },
  },
  {
    keyword: "refusal",
    // Breaks off in mid-sentence, since the error event follows right after it.
    answer: () => [text("I would like to help, but")],
    errorEvent: { message: "The model refused this request.", type: "LLM_CALL_REFUSAL" },
  },
  {
    keyword: "failure",
    answer: everydayAnswer,
    httpError: new HttpError(500, "INTERNAL_ERROR", "The model is not available."),
  },
  { keyword: "limit", answer: everydayAnswer, httpError: new HttpError(429, "RATE_LIMITED", "Too many requests.") },
  { keyword: "cut", answer: everydayAnswer, ending: { after: 200, by: "cut" } },
  { keyword: "network gone", answer: everydayAnswer, ending: { after: 200, by: "loss" } },
  { keyword: "expired token", answer: everydayAnswer, expiresToken: true },
  { keyword: "crlf", answer: everydayAnswer, lineEnd: "\r\n", hasSmallChunks: true },
  { keyword: "chunks", answer: everydayAnswer, hasSmallChunks: true },
  {
    keyword: "sources",
    alsoFor: /\bsearch the web\b|\bwith sources\b|\bheat pumps?\b/i,
    answer: sourced,
    tools: { web_search_tool: { queries: 2, calls: 2, models: [] } },
  },
  {
    keyword: "products",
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
  { keyword: "services", alsoFor: /\b(bike|bicycle) repair/i, answer: services },
  {
    keyword: "video",
    alsoFor: /\btwo videos\b|\bvideos? of\b|\b(make|create|generate|film)\b.*\bvideos?\b/i,
    answer: video,
    continuesAfterDisconnect: true,
    tools: { video_generation_tool: { queries: 20, calls: 1, models: ["fal-ai/veo3.1/fast"] } },
  },
  {
    keyword: "image",
    alsoFor:
      /^(please )?(draw|paint)\b|\b(pictures?|images?|illustration) of\b|\b(make|create) (me )?an? (picture|image)\b/i,
    answer: pictures,
    tools: { image_generation_tool: { queries: 4, calls: 1, models: ["google/nano-banana-2"] } },
  },
  {
    keyword: "craft",
    alsoFor:
      /\b(diagram|flow ?chart|web ?page|website|(make|build|create) (me )?an? (\w+ )?(app|page|calculator|craft))\b/i,
    answer: craft,
    tools: { craft_tool: { queries: 1, calls: 1, models: [] } },
  },
];

/**
 * The patterns in alsoFor must not have the g flag, as test would then remember its position from
 * one prompt to the next.
 */
function asksFor({ keyword, alsoFor }: Scenario, prompt: string): boolean {
  // Accepts the keyword, with an optional plural s, at the start or after punctuation, if the end,
  // punctuation or "please" follows. "Tides, slow please" fits, "a slow boat" doesn't. The keyword
  // is put into the pattern unescaped, so it must not contain special characters.
  const alone = String.raw`(^|[,:;.!?]\s*)${keyword}s?(?=\s*($|[,:;.!?]|please\b))`;
  return (
    new RegExp(String.raw`${alone}|\b${keyword} (answer|text)\b`, "i").test(prompt) || Boolean(alsoFor?.test(prompt))
  );
}

/**
 * An empty prompt fits no entry and gets the plain answer.
 */
export const chooseScenario = (prompt: string): Scenario =>
  SCENARIOS.find((scenario) => asksFor(scenario, prompt)) ?? PLAIN;
