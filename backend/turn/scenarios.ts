import type { ThreadEvents, ThreadRequest, TurnUsage } from "../../src/api/generated/types.gen.ts";
import { Refusal } from "../api.ts";
import type { State } from "../state.ts";
import { everydayAnswer } from "./everyday-answers.ts";
import type { AnswerPart } from "./parts.ts";
import type { WireOptions } from "./wire.ts";

export type Turn = { request: ThreadRequest; prompt: string; origin: string; state: State; signal: AbortSignal };

export type Scenario = WireOptions & {
  /** The prompt begins with them, or asks for such an "answer". */
  words: string;
  answer: (turn: Turn) => Iterable<AnswerPart> | AsyncIterable<AnswerPart>;
  speed?: number;
  tools?: TurnUsage["tools"];
  /** The request is answered with this refusal. */
  fails?: Refusal;
  /** The answer ends with an error of this kind. */
  refuses?: ThreadEvents["error"];
  expiresToken?: boolean;
  ending?: { after: number; by: "cut" | "loss" };
};

const plain = ({ prompt }: Turn) => everydayAnswer(prompt);

const PLAIN: Scenario = { words: "plain", answer: plain };
const SCENARIOS: readonly Scenario[] = [
  PLAIN,
  { words: "slow", answer: plain, speed: 0.12 },
  {
    words: "refusal",
    answer: () => [{ type: "text", text: "I can help with many things, but" }],
    refuses: { message: "The model refused this request.", type: "LLM_CALL_REFUSAL" },
  },
  { words: "failure", answer: plain, fails: new Refusal(500, "INTERNAL_ERROR", "The model is not available.") },
  { words: "cut", answer: plain, ending: { after: 200, by: "cut" } },
  { words: "expired token", answer: plain, expiresToken: true },
  { words: "network gone", answer: plain, ending: { after: 200, by: "loss" } },
];

const asksFor = (prompt: string, words: string) => new RegExp(`^${words}\\b|\\b${words} answer\\b`, "i").test(prompt);

export const chooseScenario = (prompt: string): Scenario =>
  SCENARIOS.find(({ words }) => asksFor(prompt, words)) ?? PLAIN;
