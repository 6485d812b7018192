import { randomUUID } from "node:crypto";

import type { ThreadEvents, ThreadRequest, TurnUsage, VideoConsentAnswer } from "../../src/api/generated/types.gen.ts";
import { Refusal } from "../api.ts";
import type { State } from "../state.ts";
import { everydayText } from "../texts/everyday.ts";
import { longText } from "../texts/long.ts";
import * as showpieces from "../texts/showpieces.ts";
import type { AnswerPart } from "./parts.ts";
import { titleOf } from "./thread.ts";
import type { WireOptions } from "./wire.ts";

export type Turn = { request: ThreadRequest; prompt: string; origin: string; state: State; signal: AbortSignal };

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
  /** After so many characters the answer stops within a frame, or the connection is lost. */
  ending?: { after: number; by: "cut" | "loss" };
};

const text = (content: string): AnswerPart => ({ type: "text", text: content });

function* everyday({ prompt, request: { attachments } }: Turn): Generator<AnswerPart> {
  const names = attachments.map(({ fileName }) => `**${fileName}**`).join(", ");
  yield text((names && `I have looked at ${names}.\n\n`) + everydayText(prompt));
}

/** Cites a source after each of the first paragraphs. */
function withCitations(answer: string): string {
  let count = 0;
  return answer.replace(/(?<=^[A-Z][^\n]*)\.$/gm, (end) => (++count <= 4 ? ` [citation: ${count}]${end}` : end));
}

function* sourced({ prompt }: Turn): Generator<AnswerPart> {
  const subject = titleOf(prompt.replace(/\b(please )?search the web( for| about)?\b|\bwith sources\b/gi, ""));
  const isKnown = /heat pump/i.test(prompt) || prompt.length < 12;
  const [first, second, third, fourth] = isKnown ? showpieces.SOURCES : showpieces.sourcesOn(subject);
  if (isKnown) yield { type: "reasoning", text: showpieces.SEARCH_REASONING };
  yield {
    type: "progress",
    name: "Web search",
    icon: "GLOBE",
    steps: [
      { id: "search-1", name: "Searching the web", icon: "GLOBE", tags: [subject], values: [first!, second!] },
      { id: "search-2", name: "Searching the web", icon: "GLOBE", tags: [`${subject} compared`], values: [third!] },
      { id: "read-1", name: "Reading sources", icon: "GLOBE", values: [fourth!] },
    ],
  };
  yield text(isKnown ? showpieces.SOURCED_TEXT : withCitations(everydayText(prompt)));
}

function* pictures({ request, prompt, origin }: Turn): Generator<AnswerPart> {
  const names = /\b(two|pair|several|some|images|pictures)\b/i.test(prompt) ? ["dusk", "noon"] : ["dawn"];
  const images = names.map((name) => ({ url: `${origin}/content/pictures/${name}.png`, width: 800, height: 600 }));
  yield {
    type: "progress",
    name: "Image",
    icon: "IMAGE",
    steps: [
      {
        id: "plan",
        name: "Planning the image",
        icon: "IMAGE",
        tags: ["Layered hills in the haze, low sun, soft colours"],
      },
      {
        id: "draw",
        name: "Generating image",
        icon: "IMAGE",
        values: [{ type: "TEXT", value: request.metadata.preferredImageModel ?? "google/nano-banana-2" }],
      },
    ],
  };
  yield {
    type: "tool",
    name: "image_generation_tool",
    input: { prompt, aspectRatio: "4:3" },
    content: JSON.stringify({ formattedImages: images }),
  };
  const markdown = images.map(({ url }) => `![Hills in the haze under a low sun](${url})`).join("\n");
  yield text(`${markdown}\n\nI kept the colours soft and left room at the top, in case you want to put a title there.`);
}

function* craft({ prompt }: Turn): Generator<AnswerPart> {
  if (/\b(diagram|flow ?chart|mermaid)\b/i.test(prompt)) yield text(showpieces.DIAGRAM_CRAFT);
  else if (/\b(script|code)\b/i.test(prompt)) yield text(showpieces.CODE_CRAFT);
  else if (/\b(app|react|calculator)\b/i.test(prompt)) yield text(showpieces.APP_CRAFT);
  else yield text(showpieces.PAGE_CRAFT);
}

function* products({ origin }: Turn): Generator<AnswerPart> {
  const usageInstructions = "Link the products that you recommend.";
  yield {
    type: "tool",
    name: "product_search_tool",
    content: JSON.stringify({ isSuccess: true, usageInstructions, products: showpieces.productsOf(origin) }),
  };
  yield text(showpieces.PRODUCTS_TEXT);
}

function* services(): Generator<AnswerPart> {
  const usageInstructions = "Link the services that you recommend.";
  yield {
    type: "tool",
    name: "service_search_tool",
    content: JSON.stringify({ isSuccess: true, usageInstructions, options: showpieces.SERVICES }),
  };
  yield text(showpieces.SERVICES_TEXT);
}

const CONSENT_MS = 5 * 60_000;
const PROPOSED_VIDEO =
  "A calm sea at sunset, seen from a low cliff. The sun stands just above the horizon and throws a path of light over slow waves.";

function consentOf({ state, signal }: Turn, id: string): Promise<VideoConsentAnswer["event"] | undefined> {
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer);
      state.consents.delete(id);
      resolve(undefined);
    };
    const timer = setTimeout(end, CONSENT_MS);
    signal.addEventListener("abort", end);
    state.consents.set(id, (event) => {
      clearTimeout(timer);
      resolve(event);
    });
  });
}

/** The answer waits until the question in it has been answered. */
async function* video(turn: Turn): AsyncGenerator<AnswerPart> {
  const id = randomUUID();
  const reply = consentOf(turn, id);
  const attributes = Object.entries({
    ircid: id,
    prompt: PROPOSED_VIDEO,
    defaultduration: 5,
    allowedDurations: "5,8,10",
    defaultaspectratio: "16:9",
    supportedaspectratios: "16:9,9:16",
    supportsaudio: true,
    creditcostwithaudio: 6,
    creditcostwithoutaudio: 4,
    timeout: CONSENT_MS,
    timestamp: Date.now(),
  }).map(([name, value]) => `${name}="${value}"`);
  yield text(`<video-tool-consent ${attributes.join(" ")}></video-tool-consent>`);

  const answer = await reply;
  if (answer?.status !== "SUCCESS") return;
  const { aspectRatio = "16:9" } = answer.data;
  const model = turn.request.metadata.preferredVideoModel ?? "fal-ai/veo3.1/fast";
  yield {
    type: "progress",
    name: "Video",
    icon: "VIDEO",
    steps: [
      { id: "prepare", name: "Preparing video", icon: "VIDEO" },
      { id: "generate", name: "Generating video", icon: "VIDEO", values: [{ type: "TEXT", value: model }] },
    ],
  };
  const file = aspectRatio === "9:16" ? "sea-9x16" : "sea-16x9";
  yield text(
    `<video src="${turn.origin}/content/videos/${file}.mp4"></video>\n\nThe loop closes smoothly, so it can run as a background.`,
  );
}

const PLAIN: Scenario = { words: "plain", answer: everyday };
const SCENARIOS: readonly Scenario[] = [
  PLAIN,
  { words: "slow", answer: everyday, speed: 0.12 },
  { words: "very long", answer: () => [text(longText(100_000))], speed: 15 },
  { words: "long", answer: () => [text(longText(20_000))], speed: 6 },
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
    alsoFor: /\b(backpack|rucksack|buy|shopping|gift)\b/i,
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
  { words: "services", alsoFor: /\b(repair shop|plumber|near me)\b/i, answer: services },
  {
    words: "video",
    alsoFor: /\bvideo of\b|\b(make|create|generate|film)\b.*\bvideo\b/i,
    answer: video,
    tools: { video_generation_tool: { queries: 20, calls: 1, models: ["fal-ai/veo3.1/fast"] } },
  },
  {
    words: "image",
    alsoFor: /\b(draw|paint|picture of|images? of|illustration|wallpaper)\b/i,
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
