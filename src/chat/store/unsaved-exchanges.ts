/*
 * Keeps, for each chat, the exchanges and withdrawn prompt ids that must outlive the app. A chat
 * store writes them through `storeUnsaved` whenever it persists and reads them once through
 * `loadUnsaved` when it is created. Exchanges marked "saved" are dropped on writing, and those
 * still running are turned into failures on reading.
 */
import * as v from "valibot";
import { shallow } from "zustand/vanilla/shallow";

import { t } from "@/i18n";
import { ownValue } from "@/utils/own-value";
import { accountStore } from "@/utils/stores";

import type { Conversation, Exchange } from "../tree/conversation";

/**
 * `Object` returns objects and arrays as they are but wraps primitives and replaces null, so only
 * real objects pass.
 */
const isObject = (value: unknown) => Object(value) === value;
const MessageSchema = v.looseObject({ id: v.string(), parts: v.array(v.custom(isObject)) });
const ExchangeSchema = v.looseObject({
  delivery: v.string(),
  prompt: MessageSchema,
  answer: MessageSchema,
  after: v.string(),
});

type Unsaved = Pick<Conversation, "local" | "withdrawn">;

/**
 * Shared as the fallback for every chat without an entry, so it must not be mutated.
 */
export const NOTHING_UNSAVED: Unsaved = { local: [], withdrawn: [] };

/**
 * One malformed exchange fails the whole entry of its chat, which then falls back to
 * `NOTHING_UNSAVED`. Other chats keep theirs.
 */
const UnsavedSchema = v.object({
  local: v.array(v.custom<Exchange>((value) => v.is(ExchangeSchema, value))),
  withdrawn: v.array(v.string()),
});

/** For each chat: the exchanges that the server doesn't have. */
export const useUnsavedExchanges = accountStore<{ chats: Record<string, Unsaved> }>()(() => ({ chats: {} }), {
  name: "unsaved-exchanges",
  isUnsent: true,
  kept: { chats: v.record(v.string(), v.fallback(UnsavedSchema, NOTHING_UNSAVED)) },
});

export function storeUnsaved(chatId: string, { local, withdrawn }: Unsaved): void {
  const { chats } = useUnsavedExchanges.getState();
  const { [chatId]: _before, ...others } = chats;
  const before = ownValue(chats, chatId) ?? NOTHING_UNSAVED;
  const unsaved = local.filter(({ delivery }) => delivery !== "saved");
  // `filter` makes a new array each time, so the items are compared by identity instead. An
  // exchange must therefore be replaced, not mutated, or its change isn't stored.
  if (shallow(before.local, unsaved) && shallow(before.withdrawn, withdrawn)) return;
  const isEmpty = unsaved.length === 0 && withdrawn.length === 0;
  useUnsavedExchanges.setState({ chats: isEmpty ? others : { ...others, [chatId]: { local: unsaved, withdrawn } } });
}

/** The stored exchanges of a chat. Requests that were running when the app was closed have failed. */
export function loadUnsaved(chatId: string): Unsaved {
  const { local, withdrawn } = ownValue(useUnsavedExchanges.getState().chats, chatId) ?? NOTHING_UNSAVED;
  return { local: local.map(failIfRunning), withdrawn };
}

function failIfRunning(exchange: Exchange): Exchange {
  const { delivery, answer } = exchange;
  // "waiting" and "sent" become "detached" with an error, so the prompt stays visible but later
  // ones don't follow it. A "stopped" exchange is returned as it is.
  if (delivery !== "waiting" && delivery !== "sent") return exchange;
  const error = { message: t("errors.offline") };
  return { ...exchange, delivery: "detached", answer: { ...answer, status: "ERROR", error } };
}
