import { QueryClient, QueryObserver } from "@tanstack/react-query";

import { uploadChatAttachment, type ChatAttachment } from "@/api/attachments";
import type { ChatTurnInput, StreamChat, StreamFrame } from "@/api/chats";
import { ChatStreamError } from "@/api/errors";
import { QO } from "@/api/queries";
import type { ChatThread } from "@/api/records";
import { abortable } from "@/utils/abortable";
import { logger } from "@/utils/logger";
import { resetAccountStores } from "@/utils/stores";

import { getTextFromParts } from "../parts/message-part";
import { attachmentsOf } from "../staged/staged-items";
import { useDrafts } from "../store/drafts";
import { useUnsavedExchanges } from "../store/unsaved-exchanges";
import { buildThread, isAnswering } from "../tree/message-tree";
import { treeFromThread } from "../tree/saved-thread";
import type { ChatSession } from "./chat-session";
import { enterChat, openChat } from "./open-chat";

jest.mock("@/api/attachments", () => ({
  ...jest.requireActual<object>("@/api/attachments"),
  uploadChatAttachment: jest.fn(),
}));

/*
 * Plays random sequences of events in a chat. After each event the shown messages are compared with a simple model of
 * what the user expects. A seed always gives the same sequence, so a failing one can be repeated by itself:
 * `FIRST=863 COUNT=1 npx jest src/chat/turn/random-turns.test.ts --selectProjects logic`
 */
const COUNT = Number(process.env.COUNT ?? 300);
const FIRST = Number(process.env.FIRST ?? 1);

/** Simulates a restart of the app: only stored state is left. */
function resetToStoredState() {
  const [drafts, waiting] = [useDrafts.getState(), useUnsavedExchanges.getState()].map((kept) => JSON.stringify(kept));
  resetAccountStores();
  useDrafts.setState(JSON.parse(drafts!));
  useUnsavedExchanges.setState(JSON.parse(waiting!));
}

type Exchange = {
  prompt: string;
  photos?: string[];
  answer: string;
  state: "pending" | "good" | "failed";
  /** Once it is answered, it replaces an answered prompt and all that followed. */
  isEdit?: boolean;
  /** An edit that is sent again in its place. */
  isAgain?: boolean;
  isStopped?: boolean;
  /** Its answer came after another prompt, which doesn't follow it. */
  isLate?: boolean;
  /** Another device has gone on without it. */
  isOvertaken?: boolean;
  /** The requests for it since it has been in this place. */
  tries: Turn[];
};

/** What the user expects to see: the rules that the chat has to follow, without any of its code. */
function createModel() {
  let exchanges: Exchange[] = [{ prompt: "Hi", answer: "Hello", state: "good", tries: [] }];
  /** The latest exchange of all devices. */
  let latest = exchanges[0]!;
  /** The exchanges that an edit hides while it is being answered. */
  let hidden: Exchange[] = [];
  /** The photos for the next prompt. */
  let staged: string[] = [];
  const findPending = () => exchanges.find(({ state }) => state === "pending");

  function begin(exchange: Exchange) {
    latest = Object.assign(exchange, { state: "pending", isStopped: false });
    hidden = exchanges.splice(exchanges.indexOf(exchange) + 1);
  }
  /** A failed prompt is sent again in its place or, if there is a newer one, at the end, where it hides nothing. */
  function sendAnew(exchange: Exchange, next: Exchange) {
    if (exchange === latest || exchange === exchanges.at(-1)) exchanges[exchanges.indexOf(exchange)] = next;
    else
      exchanges = [
        ...exchanges.filter((other) => other !== exchange),
        Object.assign(next, { isEdit: false, tries: [] }),
      ];
    next.isAgain = next.isEdit;
    begin(next);
  }
  return {
    exchanges: () => exchanges,
    hidden: () => hidden,
    staged: () => staged,
    stage: (photo: string) => (staged = [...staged, photo]),
    findPending,
    /**
     * The prompt that the next one has to follow on the server: the last answered one that is shown, or one that was
     * stopped before its answer began, if the server has it. An edit that has replaced nothing doesn't count.
     */
    lastKnown: () =>
      exchanges.findLast(({ state, isStopped, isEdit, isLate, isOvertaken, answer, tries }) => {
        if (state === "good") return !isOvertaken && (!isEdit || !isLate);
        return isStopped && !isEdit && !answer && tries.some(({ isReceived }) => isReceived);
      })?.prompt,
    send(prompt: string) {
      exchanges.push({ prompt, photos: staged, answer: "", state: "pending", tries: [] });
      staged = [];
      begin(exchanges.at(-1)!);
    },
    retry: (exchange: Exchange) => sendAnew(exchange, { ...exchange }),
    edit(exchange: Exchange, prompt: string) {
      const edit: Exchange = { prompt, photos: exchange.photos, answer: "", state: "pending", isEdit: true, tries: [] };
      if (exchange.state === "failed") return sendAnew(exchange, { ...edit, isEdit: exchange.isEdit });
      exchanges.splice(exchanges.indexOf(exchange), 0, edit);
      begin(edit);
    },
    addOther(prompt: string) {
      latest = { prompt, answer: "Yes", state: "good", tries: [] };
      exchanges.push(latest);
    },
    /**
     * Another device has sent a prompt while the latest one was being answered. The next prompt follows the other's, and
     * what an edited one was going to replace stays.
     */
    addSimultaneous(prompt: string, kept: Exchange[]) {
      Object.assign(exchanges.at(-1)!, { isLate: true, isOvertaken: true });
      exchanges.push(...kept.filter(({ state, isLate }) => state === "good" && !isLate));
      this.addOther(prompt);
    },
    /** Failed exchanges stay, as the other device doesn't have them. An edit among them has nothing left to replace. */
    addOtherEdit(exchange: Exchange, prompt: string) {
      const place = exchanges.indexOf(exchange);
      const failed = exchanges.slice(place).filter(({ state, isLate }) => state === "failed" || isLate);
      for (const other of failed)
        Object.assign(other, { tries: [], isStopped: false, isEdit: false, isOvertaken: other.isLate });
      latest = { prompt, answer: "Yes", state: "good", tries: [] };
      exchanges = [...exchanges.slice(0, place), latest, ...failed];
    },
    /** The server has completed an answer whose connection was lost. */
    finish(exchange: Exchange, isShownElsewhere: boolean) {
      if (exchange === latest && isShownElsewhere) exchanges.splice(exchanges.indexOf(exchange) + 1);
      Object.assign(exchange, { answer: "All of it", state: "good", isLate: exchange !== exchanges.at(-1) });
      if (exchange === exchanges.at(-1)) latest = exchange;
    },
    end(how: "answered" | "stopped" | "failed", turn?: Turn) {
      const exchange = findPending();
      if (!exchange) return;
      // A prompt that has moved has a new id.
      const isSame = ({ input }: Turn) => input.promptId === turn?.input.promptId;
      if (turn) exchange.tries = [...exchange.tries.filter(isSame), turn];
      exchange.isStopped = how === "stopped";
      // Without a new text, that of an earlier try stays, and an edit replaces nothing.
      exchange.state = how !== "failed" && turn?.text ? "good" : "failed";
      exchange.answer = turn?.text || exchange.answer;
      if (exchange.state === "failed") exchanges.push(...hidden);
      // A stopped edit no longer counts as the latest exchange.
      if (exchange.isStopped) latest = exchanges.at(-1)!;
      hidden = [];
    },
  };
}

/** A running request. */
type Turn = {
  input: ChatTurnInput;
  text: string;
  isReceived: boolean;
  isRefused?: boolean;
  /** The device knows that the server has the prompt. */
  isConfirmed: boolean;
  onEvent: (frame: StreamFrame) => void;
  onReceived?: () => void;
  close: (failure?: Error) => void;
};

function createServer() {
  const thread: ChatThread = {};
  type Store = (id: string, parentId: string, role: "user" | "assistant", content: string, isWhole?: boolean) => void;
  const store: Store = (id, parentId, role, content, isWhole = false) => {
    if (parentId !== "root" && !thread[parentId]) throw new Error(`"${content}" follows what the server never had`);
    const usage = isWhole ? { totals: {}, tools: {} } : undefined;
    thread[id] = { id, parentId, role, content, usage, timestamp: thread[id]?.timestamp ?? Date.now() };
  };
  store("p", "root", "user", "Hi");
  store("a", "p", "assistant", "Hello", true);
  const server = {
    turn: undefined as Turn | undefined,
    /** Requests that ended before the server had received them. It may still receive them later. */
    late: [] as Turn[],
    copy: () => structuredClone(thread),
    /** What another device shows. */
    shown: () => buildThread(treeFromThread(server.copy())),
    /** The prompt that another one follows. */
    before: ({ input: { promptId, parentId } }: Turn) =>
      thread[thread[thread[promptId]?.parentId ?? parentId]?.parentId ?? ""]?.content,
    sendElsewhere(text: string) {
      store(`p-${text}`, server.shown().at(-1)!.id, "user", text);
      store(`a-${text}`, `p-${text}`, "assistant", "Yes", true);
    },
    /** What a device shows that doesn't have the running turn's prompt yet. */
    shownWithout: ({ input }: Turn) => buildThread(treeFromThread(server.copy()), new Set([input.promptId])),
    /** Such a device sends a prompt. Returns a function that completes its answer. */
    sendBeside(text: string, turn: Turn) {
      store(`p-${text}`, server.shownWithout(turn).at(-1)!.id, "user", text);
      store(`a-${text}`, `p-${text}`, "assistant", "Y");
      return () => store(`a-${text}`, `p-${text}`, "assistant", "Yes", true);
    },
    takeLate(turn: Turn) {
      server.late = server.late.filter((other) => other !== turn);
      server.take(turn);
    },
    editElsewhere(edited: string, text: string) {
      const { parentId } = server.shown().findLast(({ parts }) => getTextFromParts(parts) === edited)!;
      store(`p-${text}`, parentId!, "user", text);
      store(`a-${text}`, `p-${text}`, "assistant", "Yes", true);
    },
    finish: (answerId: string) => store(answerId, thread[answerId]!.parentId!, "assistant", "All of it", true),
    /** Stores a prompt, if it is new, and its answer as far as it has got. */
    take(turn: Turn, isWhole = false) {
      const { text, input } = turn;
      const { promptId, answerId, parentId, content, attachments } = input;
      turn.isReceived = true;
      if (!thread[promptId]) store(promptId, parentId, "user", content);
      thread[promptId]!.attachments ??= attachments;
      store(answerId, promptId, "assistant", text, isWhole);
    },
    stream: (async (request, onEvent, signal, onReceived) => {
      const input = await abortable(Promise.resolve(request), signal);
      const { promise, resolve, reject } = Promise.withResolvers<void>();
      const turn: Turn = { input, text: "", isReceived: false, isConfirmed: false, onEvent, onReceived, close };
      function close(failure?: Error) {
        if (server.turn === turn && !turn.isReceived) server.late.push(turn);
        server.turn = undefined;
        if (failure) reject(failure);
        else resolve();
      }
      signal!.addEventListener("abort", () => close(new Error("Aborted")));
      server.turn = turn;
      return promise;
    }) as StreamChat,
  };
  return server;
}

const photo = (id: string) => ({ id, fileName: id, fileSize: 0, mimeType: "image/png", uri: id, width: 0, height: 0 });

/** The same random numbers for the same seed. */
function createDice(seed: number) {
  let state = seed * 7919;
  const roll = () => (state = (state * 48271) % 0x7fffffff) / 0x7fffffff;
  return <T>(list: readonly T[]) => list[Math.floor(roll() * list.length)]!;
}

/** Returns the events and the difference between the shown messages and the model, if there is one. */
async function play(seed: number): Promise<string | undefined> {
  const [pick, server, expectation, queryClient] = [createDice(seed), createServer(), createModel(), new QueryClient()];
  const model = { id: "luna", label: "Luna", archived: false, default: true, paid: false, isNew: false, importance: 1 };
  queryClient.setQueryData(QO.ModelCatalog.queryKey, [model]);
  let loadingMs: number | "fails" = 0;
  const queryFn = async (data = { thread: server.copy() }) => {
    if (loadingMs === "fails") throw new Error("Network request failed");
    return new Promise<{ data: typeof data }>((resolve) => setTimeout(resolve, Number(loadingMs), { data }));
  };
  const saved = { queryKey: ["thread"], queryFn: () => queryFn(), retry: false, staleTime: 600_000 };
  jest.spyOn(QO, "ChatHistoryById").mockReturnValue(saved as never);

  let chat: ChatSession;
  let leave: (() => void) | undefined;
  const state = () => chat.chatStore.getState();
  const staged = () => attachmentsOf(chat.staged.getState());
  function load() {
    void queryClient.cancelQueries(saved);
    queryClient.setQueryData(saved.queryKey, { data: { thread: server.copy() } });
  }
  /** Opens the chat as its screen does, which merges each new copy from the server. */
  function open() {
    const tree = treeFromThread(server.copy());
    chat = openChat({ savedId: "chat", newId: "", queryClient, streamChat: server.stream, saved: tree });
    const exit = enterChat(chat);
    const watched = new QueryObserver(queryClient, { ...saved, notifyOnChangeProps: ["data"] });
    const unwatch = watched.subscribe(({ data }) => data && state().mergeSaved(treeFromThread(data.data.thread)));
    leave = () => (exit(), unwatch(), (leave = undefined));
  }
  const promptOf = ({ prompt }: Exchange) => state().messages.find(({ parts }) => getTextFromParts(parts) === prompt)!;
  const answerOf = (exchange: Exchange) => state().messages.find(({ parentId }) => parentId === promptOf(exchange).id)!;

  /** All events, each with whether it is possible now. */
  function listEvents(text: string): [name: string, isPossible: unknown, happen: () => void][] {
    const isPending = expectation.findPending() !== undefined;
    const isIdle = leave && !isPending;
    const turn = server.turn!;
    const end = (how: Parameters<typeof expectation.end>[0]) => expectation.end(how, turn);
    const receive = (piece: string, isWhole = false) => {
      turn.text += piece;
      server.take(turn, isWhole);
      turn.onEvent({ event: "message", data: { data: { type: "text", index: 0, text: piece } } });
    };
    const refuse = () => {
      turn.isRefused = true;
      turn.onEvent({ event: "error", data: { type: "RATE_LIMITED" } });
      turn.close();
    };
    const restart = () => (leave?.(), resetToStoredState(), queryClient.removeQueries(saved), open());
    const [isLeaving, isArriving] = [turn && !turn.isConfirmed, turn?.isConfirmed];
    const detached = expectation.exchanges().filter(({ isLate, state: how }) => isLate || how === "failed");
    const some = pick(expectation.exchanges().filter(({ isLate }) => !isLate));
    const failed = pick(expectation.exchanges().filter((exchange) => exchange.state === "failed"));
    const cut = failed?.tries.findLast(({ isReceived }) => isReceived);
    const late = pick(server.late);
    const lastHidden = expectation.hidden().findLast(({ state, isLate }) => state === "good" && !isLate);
    const lastBeside = turn && server.shownWithout(turn).findLast(({ role }) => role === "user");
    const isKnownBeside =
      lastBeside && getTextFromParts(lastBeside.parts) === (lastHidden?.prompt ?? expectation.lastKnown());
    // Before that, another device may have edited a prompt without having seen the answer, which therefore stays.
    const isLookedUp = !state().local.some(({ delivery }) => delivery === "answered");
    const isElsewhere = (text?: string) => server.shown().some(({ parts }) => getTextFromParts(parts) === text);
    return [
      ["leave", leave, () => leave!()],
      ["come back", !leave, open],
      ["restart", true, () => (restart(), end("failed"))],
      ["stop", leave && isPending, () => (chat.stop(), end("stopped"))],
      ["wait until the chat is loaded", isPending && !turn, () => {}],
      ["lose the connection", turn, () => (turn.close(new ChatStreamError(new Error("Lost"), 1, 0)), end("failed"))],
      // The server may still break off then, and keep nothing.
      ["be accepted", isLeaving, () => turn.onReceived?.()],
      ["arrive unnoticed", isLeaving, () => server.take(turn)],
      ["arrive", isLeaving, () => (server.take(turn), (turn.isConfirmed = true), turn.onReceived?.())],
      ["receive a piece", isArriving, () => receive(`piece ${text} `)],
      ["receive the rest", isArriving, () => (receive("Done", true), turn.close(), end("answered"))],
      [
        `receive the rest after ${text} was sent elsewhere`,
        leave && isArriving && isKnownBeside,
        () => {
          const kept = expectation.hidden();
          const finish = server.sendBeside(text, turn);
          receive("Done", true);
          turn.close();
          end("answered");
          expectation.addSimultaneous(text, kept);
          setTimeout(() => (finish(), load()), pick([1, 3000]));
        },
      ],
      ["be refused", isArriving, () => (refuse(), end("failed"))],
      [`stage ${text}`, leave, () => (chat.staged.getState().addPending([photo(text)]), expectation.stage(text))],
      [`send ${text}`, isIdle, () => (state().setInput(text), chat.send(), expectation.send(text))],
      [`edit ${some.prompt} to ${text}`, isIdle, () => (chat.edit(promptOf(some), text), expectation.edit(some, text))],
      [
        `try ${failed?.prompt} again`,
        isIdle && failed,
        () => (chat.regenerate(answerOf(failed)), expectation.retry(failed)),
      ],
      [
        `send ${text} elsewhere`,
        isIdle && isElsewhere(expectation.lastKnown()),
        () => (server.sendElsewhere(text), load(), expectation.addOther(text)),
      ],
      [
        `edit ${some.prompt} to ${text} elsewhere`,
        isIdle &&
          isLookedUp &&
          some.state === "good" &&
          isElsewhere(some.prompt) &&
          isElsewhere(expectation.lastKnown()) &&
          !detached[1],
        () => (server.editElsewhere(some.prompt, text), load(), expectation.addOtherEdit(some, text)),
      ],
      [
        `finish ${failed?.prompt}`,
        isIdle && cut && !cut.isRefused,
        () => (server.finish(cut!.input.answerId), load(), expectation.finish(failed, isElsewhere(failed.prompt))),
      ],
      [`arrive late: ${late?.input.content}`, leave && late && (isIdle || turn), () => (server.takeLate(late), load())],
    ];
  }

  open();
  await jest.advanceTimersByTimeAsync(100);
  const happened: string[] = [];
  let difference: string | undefined;
  let turn: Turn | undefined;
  for (let step = 1; step <= 14 && !difference; step += 1) {
    const [name, , happen] = pick(listEvents(`w${step}`).filter(([, isPossible]) => isPossible));
    happened.push(name);
    turn = server.turn;
    // The chat is loaded before a prompt is sent and after its answer, which may take long or fail. After a stop only
    // this tells whether the server has the prompt, which the next one then has to follow.
    loadingMs = name === "stop" ? 0 : pick([0, 0, 0, 400, 5000, "fails"]);
    happen();
    await jest.advanceTimersByTimeAsync(pick([1, 100, 5000]));
    if (!expectation.findPending()) await jest.advanceTimersByTimeAsync(pick([6000, 120_000]));

    const shown = state().messages.map((message) => {
      const names = [getTextFromParts(message.parts), ...(message.attachments ?? []).map(({ fileName }) => fileName)];
      return isAnswering(message) ? "…" : `${names.join(" + ")}${message.error ? "!" : ""}`;
    });
    shown.push(...staged().map(({ fileName }) => `staged ${fileName}`));
    const expected = expectation.exchanges().flatMap(({ prompt, photos = [], answer, state: how }) => {
      return [[prompt, ...photos].join(" + "), how === "pending" ? "…" : `${answer}${how === "good" ? "" : "!"}`];
    });
    expected.push(...expectation.staged().map((name) => `staged ${name}`));
    const isSame = shown.join(" | ") === expected.join(" | ");
    // An edit that is sent again still follows the same prompt as before.
    const isChecked = !server.turn || server.turn === turn || expectation.findPending()?.isAgain;
    const isKnown = isChecked || server.before(server.turn!) === expectation.lastKnown();
    const isSeen = name !== "receive the rest" || getTextFromParts(server.shown().at(-1)!.parts).endsWith("Done");
    if (isSame && isKnown && isSeen) continue;
    const fault = isSame ? (isKnown ? "other devices don't show it" : "the answer doesn't know what came before") : "";
    difference = `${seed}: ${happened.join(", ")}\n  expected ${expected.join(" | ")}\n  shown    ${shown.join(" | ")} ${fault}`;
  }
  leave?.();
  return difference;
}

test("prompts and answers are shown as the user expects after any sequence of events", async () => {
  global.requestAnimationFrame = (draw) => Number(setTimeout(draw, 16));
  global.cancelAnimationFrame = (id) => clearTimeout(id);
  jest
    .mocked(uploadChatAttachment)
    .mockImplementation(async ({ fileName }): Promise<ChatAttachment> => ({ id: fileName, fileName, type: "IMAGE" }));
  for (const level of ["error", "warn", "info"] as const) jest.spyOn(logger, level).mockImplementation(() => {});
  const differing: string[] = [];
  for (let seed = FIRST; seed < FIRST + COUNT; seed += 1) {
    jest.useFakeTimers({ now: 1_800_000_000_000 });
    const difference = await play(seed).catch((error: Error) => `${seed}: ${error.stack}`);
    resetAccountStores();
    jest.useRealTimers();
    if (difference) differing.push(difference);
  }
  // The shortest sequences are the easiest to understand.
  const shortest = differing.sort((one, other) => one.length - other.length).slice(0, 5);
  expect({ count: differing.length, shortest }).toEqual({ count: 0, shortest: [] });
}, 3_600_000);
