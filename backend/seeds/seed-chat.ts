/*
 * Builds a chat from pairs of prompt and answer and stores it in the state. The messages form one
 * chain from `root`, each the child of the one before, a minute apart and ending at the chat's
 * `updatedAt`.
 */
import type { ContentV2Item, HistoryMessage } from "../../src/api/generated/types.gen.ts";
import type { Chat, State } from "../state.ts";
import { addMessage } from "../turn/thread.ts";

export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

export type Exchange = {
  prompt: string;
  answer: string | ContentV2Item[];
  more?: Partial<HistoryMessage>;
};
type SeedChat = Pick<Chat, "id" | "title"> & Partial<Chat> & { ago: number; exchanges: readonly Exchange[] };

const contentOf = (answer: Exchange["answer"]): ContentV2Item[] =>
  typeof answer === "string" ? [{ type: "TEXT", text: answer }] : answer;

/** Adds a chat whose messages have the ids `id-1`, `id-2`, …, the last of them `ago` milliseconds old. */
export function seedChat(state: State, { ago, exchanges, ...fields }: SeedChat): Chat {
  const updatedAt = Date.now() - ago;
  // The fields come last, so a caller can replace the owner or any other default.
  const chat: Chat = { ownerId: "demo", updatedAt, thread: {}, ...fields };
  const count = exchanges.length * 2;
  const messageId = (place: number) => `${chat.id}-${place}`;
  exchanges.forEach(({ prompt, answer, more }, at) => {
    const place = at * 2 + 1;
    // With two exchanges, `count` is 4: the prompts are 3 and 1 minutes older than the chat, the
    // answers 2 and 0.
    const timestamp = updatedAt - (count - place) * MINUTE;
    const parentId = place === 1 ? "root" : messageId(place - 1);
    addMessage(chat, { id: messageId(place), parentId, role: "user", content: prompt, timestamp });
    addMessage(chat, {
      id: messageId(place + 1),
      parentId: messageId(place),
      role: "assistant",
      contentV2: contentOf(answer),
      modelId: "gpt-6-luna",
      timestamp: timestamp + MINUTE,
      usage: {
        totals: { queries: 1, input: 900 + place * 40, output: 180, cached: 640 },
        tools: { llm_process: { queries: 1, calls: 1, models: [more?.modelId ?? "gpt-6-luna"] } },
      },
      ...more,
    });
  });
  state.chats.set(chat.id, chat);
  return chat;
}
