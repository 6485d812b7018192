import { QueryClient, QueryObserver } from "@tanstack/react-query";

import type { ChatTurnInput, streamChat, StreamFrame } from "@/api/chats";
import { ChatStreamError } from "@/api/errors";
import { QO } from "@/api/queries";
import type { ChatThread } from "@/api/records";
import { abortable } from "@/utils/abortable";
import { logger } from "@/utils/logger";
import { resetAccountStores } from "@/utils/stores";

import { getTextFromParts } from "../parts/message-part";
import { useDrafts } from "../store/drafts";
import { useWaitingPrompts } from "../store/waiting-prompts";
import { buildThread, isAnswering } from "../tree/message-tree";
import { treeFromThread } from "../tree/saved-thread";
import type { ChatSession } from "./chat-session";
import { enterChat, openChat } from "./open-chat";

/*
 * Plays random sequences of what can happen to the prompts of a chat. After each step, what is shown has to be what a
 * person remembers. A seed always gives the same sequence, so a difference can be played again by itself:
 * `FIRST=863 COUNT=1 npx jest src/chat/turn/turns.test.ts --selectProjects logic`
 */
const COUNT = Number(process.env.COUNT ?? 300);
const FIRST = Number(process.env.FIRST ?? 1);

/** Only what is on the device outlives a restart. Nothing else here knows what that is. */
function forgetAllButTheDevice() {
  const [drafts, waiting] = [useDrafts.getState(), useWaitingPrompts.getState()].map((kept) => JSON.stringify(kept));
  resetAccountStores();
  useDrafts.setState(JSON.parse(drafts!));
  useWaitingPrompts.setState(JSON.parse(waiting!));
}

type Exchange = {
  words: string;
  answer: string;
  state: "pending" | "good" | "failed" | "refused";
  /** The service has the prompt. */
  isReceived?: boolean;
  /** It was written in the place of another prompt. */
  isEdit?: boolean;
  /** The latest answer that the service has begun. */
  answerId?: string;
};

/** What a person remembers: these are the rules that the chat has to follow. */
function createMemory() {
  let said: Exchange[] = [{ words: "Hi", answer: "Hello", state: "good", isReceived: true }];
  /** What an edit on its way has taken the place of. */
  let hidden: Exchange[] = [];
  const findPending = () => said.find(({ state }) => state === "pending");
  const isOpenEdit = ({ isEdit, isReceived }: Exchange) => isEdit && !isReceived;

  function begin(exchange: Exchange) {
    exchange.state = "pending";
    if (isOpenEdit(exchange)) hidden = said.splice(said.indexOf(exchange) + 1);
  }
  function sayAtEnd(exchange: Exchange, insteadOf?: Exchange) {
    said = [...said.filter((other) => other !== insteadOf), exchange];
    begin(exchange);
  }
  return {
    said: () => said,
    findPending,
    /** The next prompt takes the place of one that was refused. */
    say(words: string) {
      const last = said.at(-1)!;
      sayAtEnd({ words, answer: "", state: "pending" }, last.state === "refused" ? last : undefined);
    },
    /** Where others have followed, a prompt that is tried again moves to the end, so that it hides none of them. */
    retry(exchange: Exchange) {
      if (exchange === said.at(-1) || isOpenEdit(exchange)) begin(exchange);
      else sayAtEnd({ words: exchange.words, answer: exchange.answer, state: "pending" }, exchange);
    },
    /** An edit takes the place of a prompt and of all that followed, unless the service never had that prompt. */
    edit(exchange: Exchange, words: string) {
      const edit: Exchange = { words, answer: "", state: "pending", isEdit: true };
      if (!exchange.isReceived && !exchange.isEdit) return sayAtEnd({ ...edit, isEdit: false }, exchange);
      said.splice(said.indexOf(exchange), exchange.isReceived ? 0 : 1, edit);
      begin(edit);
    },
    hearOther: (words: string) => said.push({ words, answer: "Yes", state: "good", isReceived: true }),
    finish: (exchange: Exchange) => Object.assign(exchange, { answer: "All of it", state: "good" }),
    /** A second try that brings no words leaves what the first one has brought. */
    end(state: Exchange["state"], turn?: Turn) {
      const exchange = findPending();
      if (!exchange) return;
      exchange.state = state === "good" && !turn?.text && exchange.answer ? "failed" : state;
      exchange.answer = turn?.text || exchange.answer;
      if (turn?.isReceived) Object.assign(exchange, { isReceived: true, answerId: turn.input.answerId });
      // What an edit was to take the place of comes back when the edit hasn't arrived.
      if (isOpenEdit(exchange)) said.push(...hidden);
      hidden = [];
    },
  };
}

/** A request that is under way. */
type Turn = {
  input: ChatTurnInput;
  text: string;
  isReceived: boolean;
  /** The device knows that the service has the prompt. */
  isConfirmed: boolean;
  onEvent: (frame: StreamFrame) => void;
  onReceived?: () => void;
  close: (failure?: Error) => void;
};

function createService() {
  const thread: ChatThread = {};
  const store = (id: string, parentId: string, role: "user" | "assistant", content: string, isWhole = false) => {
    if (parentId !== "root" && !thread[parentId]) throw new Error(`"${content}" follows what the service never had`);
    const usage = isWhole ? { totals: {}, tools: {} } : undefined;
    thread[id] = { id, parentId, role, content, usage, timestamp: thread[id]?.timestamp ?? Date.now() };
  };
  store("p", "root", "user", "Hi");
  store("a", "p", "assistant", "Hello", true);
  const service = {
    turn: undefined as Turn | undefined,
    copy: () => structuredClone(thread),
    sayElsewhere(words: string) {
      store(`p-${words}`, buildThread(treeFromThread(service.copy())).at(-1)!.id, "user", words);
      store(`a-${words}`, `p-${words}`, "assistant", "Yes", true);
    },
    finish: (answerId: string) => store(answerId, thread[answerId]!.parentId!, "assistant", "All of it", true),
    /** Takes a prompt, unless it is known, and what there is of its answer. */
    take({ input: { promptId, answerId, parentId, content }, text }: Turn, isWhole = false) {
      if (!thread[promptId]) store(promptId, parentId, "user", content);
      store(answerId, promptId, "assistant", text, isWhole);
    },
    stream: (async (request, onEvent, signal, onReceived) => {
      const input = await abortable(Promise.resolve(request), signal);
      const { promise, resolve, reject } = Promise.withResolvers<void>();
      const close = (failure?: Error) => ((service.turn = undefined), failure ? reject(failure) : resolve());
      signal!.addEventListener("abort", () => close(new Error("Aborted")));
      service.turn = { input, text: "", isReceived: false, isConfirmed: false, onEvent, onReceived, close };
      return promise;
    }) as typeof streamChat,
  };
  return service;
}

/** The same random numbers for the same seed. */
function createDice(seed: number) {
  let state = seed * 7919;
  const roll = () => (state = (state * 48271) % 0x7fffffff) / 0x7fffffff;
  return <T>(list: readonly T[]) => list[Math.floor(roll() * list.length)]!;
}

/** Gives what happened and how the screen differs from what the person remembers, if it does. */
async function play(seed: number): Promise<string | undefined> {
  const [pick, service, memory, queryClient] = [createDice(seed), createService(), createMemory(), new QueryClient()];
  const model = { id: "luna", label: "Luna", archived: false, default: true, paid: false, isNew: false, importance: 1 };
  queryClient.setQueryData(QO.ModelCatalog.queryKey, [model]);
  let loadingMs: number | "fails" = 0;
  const queryFn = async (data = { thread: service.copy() }) => {
    if (loadingMs === "fails") throw new Error("Network request failed");
    return new Promise<{ data: typeof data }>((resolve) => setTimeout(resolve, Number(loadingMs), { data }));
  };
  const saved = { queryKey: ["thread"], queryFn: () => queryFn(), retry: false, staleTime: 600_000 };
  jest.spyOn(QO, "ChatHistoryById").mockReturnValue(saved as never);

  let chat: ChatSession;
  let leave: (() => void) | undefined;
  const state = () => chat.chatStore.getState();
  const load = () => queryClient.setQueryData(saved.queryKey, { data: { thread: service.copy() } });
  /** Opens the chat as its screen does, which hands on each new copy of what is saved. */
  function open() {
    const tree = treeFromThread(service.copy());
    chat = openChat({ storedId: "chat", newId: "", queryClient, streamChat: service.stream, saved: tree });
    const exit = enterChat(chat);
    const watched = new QueryObserver(queryClient, { ...saved, notifyOnChangeProps: ["data"] });
    const unwatch = watched.subscribe(({ data }) => data && state().takeIn(treeFromThread(data.data.thread)));
    leave = () => (exit(), unwatch(), (leave = undefined));
  }
  const promptOf = ({ words }: Exchange) => state().messages.find(({ parts }) => getTextFromParts(parts) === words)!;
  const answerOf = (exchange: Exchange) => state().messages.find(({ parentId }) => parentId === promptOf(exchange).id)!;

  /** All that can happen next, each with whether it can happen now. */
  function listEvents(words: string): [name: string, isPossible: unknown, happen: () => void][] {
    const isPending = memory.findPending() !== undefined;
    const isIdle = leave && !isPending;
    const turn = service.turn!;
    const end = (how: Exchange["state"]) => memory.end(how, turn);
    const arrive = () => ((turn.isReceived = true), service.take(turn));
    const hear = (text: string, isWhole = false) => {
      turn.text += text;
      service.take(turn, isWhole);
      turn.onEvent({ event: "message", data: { data: { type: "text", index: 0, text } } });
    };
    const refuse = () => (turn.onEvent({ event: "error", data: { type: "RATE_LIMITED" } }), turn.close());
    const restart = () => (leave?.(), forgetAllButTheDevice(), queryClient.removeQueries(saved), open());
    const [isLeaving, isArriving] = [turn && !turn.isConfirmed, turn?.isConfirmed];
    const some = pick(memory.said());
    const failed = pick(memory.said().filter((exchange) => /failed|refused/.test(exchange.state)));
    const cut = pick(memory.said().filter((exchange) => exchange.state === "failed" && exchange.answerId));
    return [
      ["leave", leave, () => leave!()],
      ["come back", !leave, open],
      ["restart", true, () => (restart(), end("failed"))],
      ["stop", leave && isPending, () => (chat.stop(), end(isArriving ? "good" : "failed"))],
      ["wait for what others have said", isPending && !turn, () => {}],
      ["lose the connection", turn, () => (turn.close(new ChatStreamError(new Error("Lost"), 1, 0)), end("failed"))],
      ["arrive unnoticed", isLeaving, arrive],
      ["arrive", isLeaving, () => (arrive(), (turn.isConfirmed = true), turn.onReceived?.())],
      ["hear a piece", isArriving, () => hear(`piece ${words} `)],
      ["hear the rest", isArriving, () => (hear("Done", true), turn.close(), end("good"))],
      ["be refused", isArriving, () => (refuse(), end("refused"))],
      [`say ${words}`, isIdle, () => (state().setInput(words), chat.send(), memory.say(words))],
      [`edit ${some.words} to ${words}`, isIdle, () => (chat.edit(promptOf(some), words), memory.edit(some, words))],
      [`try ${failed?.words} again`, isIdle && failed, () => (chat.regenerate(answerOf(failed)), memory.retry(failed))],
      [`say ${words} elsewhere`, isIdle, () => (service.sayElsewhere(words), load(), memory.hearOther(words))],
      [`finish ${cut?.words}`, isIdle && cut, () => (service.finish(cut.answerId!), load(), memory.finish(cut))],
    ];
  }

  open();
  await jest.advanceTimersByTimeAsync(100);
  const happened: string[] = [];
  let difference: string | undefined;
  for (let step = 1; step <= 14 && !difference; step += 1) {
    const [name, , happen] = pick(listEvents(`w${step}`).filter(([, isPossible]) => isPossible));
    happened.push(name);
    // A prompt first waits for what others have said, and that may take long or fail.
    loadingMs = memory.findPending() ? 0 : pick([0, 0, 0, 400, 5000, "fails"]);
    happen();
    await jest.advanceTimersByTimeAsync(pick([1, 100, 5000]));
    if (!memory.findPending()) await jest.advanceTimersByTimeAsync(pick([6000, 120_000]));

    const shown = state().messages.map((message) => {
      return isAnswering(message) ? "…" : `${getTextFromParts(message.parts)}${message.error ? "!" : ""}`;
    });
    const said = memory.said().flatMap(({ words, answer, state: how }) => {
      return [words, how === "pending" ? "…" : `${answer}${how === "good" ? "" : "!"}`];
    });
    if (shown.join(" | ") === said.join(" | ")) continue;
    difference = `${seed}: ${happened.join(", ")}\n  said  ${said.join(" | ")}\n  shown ${shown.join(" | ")}`;
  }
  leave?.();
  return difference;
}

test("what was said and answered is shown, whatever happens in between", async () => {
  global.requestAnimationFrame = (draw) => Number(setTimeout(draw, 16));
  global.cancelAnimationFrame = (id) => clearTimeout(id);
  for (const level of ["error", "warn", "info"] as const) jest.spyOn(logger, level).mockImplementation(() => {});
  const differing: string[] = [];
  for (let seed = FIRST; seed < FIRST + COUNT; seed += 1) {
    jest.useFakeTimers({ now: 1_800_000_000_000 });
    const difference = await play(seed).catch((error: Error) => `${seed}: ${error.stack}`);
    resetAccountStores();
    jest.useRealTimers();
    if (difference) differing.push(difference);
  }
  // The shortest tell most.
  expect(differing.sort((one, other) => one.length - other.length).slice(0, 5)).toEqual([]);
}, 3_600_000);
