import { QueryClient } from "@tanstack/react-query";

import { uploadChatAttachment, type ChatAttachment } from "@/api/attachments";
import type { ChatTurnInput, StreamChat, StreamFrame } from "@/api/chats";
import { QO } from "@/api/queries";
import type { ChatThread } from "@/api/records";
import { abortable } from "@/utils/abortable";
import { logger } from "@/utils/logger";
import { resetAccountStores } from "@/utils/stores";

import { getTextFromParts } from "../parts/message-part";
import { attachmentsOf } from "../staged/staged-items";
import { isGenerating } from "../store/chat-store";
import { buildThread } from "../tree/message-tree";
import { treeFromThread } from "../tree/saved-thread";
import type { ChatSession } from "./chat-session";
import { abortAnswer, enterChat, forgetChat, openChat } from "./open-chat";

jest.mock("@/api/attachments", () => ({
  ...jest.requireActual<object>("@/api/attachments"),
  uploadChatAttachment: jest.fn(),
}));

/*
 * Plays random sequences of events in new chats, of which the server may keep nothing, while chats can be loaded only
 * slowly or not at all. At the end the user looks for everything that was written: it must be in a chat that the server
 * has, or come back with "New chat". Another phone must show what was answered, and no deleted chat. As for
 * `random-turns.test.ts`, FIRST and COUNT choose the sequences.
 */
const COUNT = Number(process.env.COUNT ?? 300);
const FIRST = Number(process.env.FIRST ?? 1);

/** A running request. */
type Turn = {
  input: ChatTurnInput;
  text: string;
  onEvent: (frame: StreamFrame) => void;
  onReceived?: () => void;
  close: (failure?: Error) => void;
};

function createServer() {
  const threads: Record<string, ChatThread | undefined> = {};
  const server = {
    threads,
    running: [] as Turn[],
    /** Requests that have ended. The server may still receive them. */
    ended: [] as Turn[],
    take({ input, text }: Turn, isWhole = false) {
      const { chatId, promptId, answerId, parentId, content, attachments } = input;
      const thread = (threads[chatId] ??= {});
      thread[promptId] ??= { id: promptId, parentId, role: "user", content, attachments, timestamp: Date.now() };
      const usage = isWhole ? { totals: {}, tools: {} } : undefined;
      const { timestamp } = thread[answerId] ?? { timestamp: Date.now() };
      thread[answerId] = { id: answerId, parentId: promptId, role: "assistant", content: text, usage, timestamp };
    },
    stream: (async (request, onEvent, signal, onReceived) => {
      const input = await abortable(Promise.resolve(request), signal);
      const { promise, resolve, reject } = Promise.withResolvers<void>();
      const turn: Turn = { input, text: "", onEvent, onReceived, close };
      function close(failure?: Error) {
        server.running = server.running.filter((other) => other !== turn);
        server.ended.push(turn);
        if (failure) reject(failure);
        else resolve();
      }
      signal!.addEventListener("abort", () => close(new Error("Aborted")));
      server.running.push(turn);
      return promise;
    }) as StreamChat,
  };
  return server;
}

/** Returns the events and what could not be found, if anything. */
async function play(seed: number): Promise<string | undefined> {
  let random = seed * 7919;
  const roll = () => (random = (random * 48271) % 0x7fffffff) / 0x7fffffff;
  const pick = <T>(list: readonly T[]) => list[Math.floor(roll() * list.length)]!;
  const [server, queryClient] = [createServer(), new QueryClient()];
  const model = { id: "luna", label: "Luna", archived: false, default: true, paid: false, isNew: false, importance: 1 };
  queryClient.setQueryData(QO.ModelCatalog.queryKey, [model]);
  let loadingMs: number | "fails" = 0;
  async function load(chatId: string) {
    const thread = structuredClone(server.threads[chatId]);
    if (loadingMs === "fails" || !thread) throw new Error("No such chat");
    return new Promise((resolve) => setTimeout(resolve, Number(loadingMs), { data: { thread } }));
  }
  jest
    .spyOn(QO, "ChatHistoryById")
    .mockImplementation((id) => ({ queryKey: ["thread", id], queryFn: () => load(id), retry: false }) as never);

  let chat: ChatSession;
  let leave: (() => void) | undefined;
  let opened = 0;
  let words: string[] = [];
  const answered: ChatTurnInput[] = [];
  const deleted = new Set<string>();
  const state = () => chat.chatStore.getState();
  /** Opens a saved chat or a new one, which is rendered before the screen of the chat before closes. */
  function open(savedId?: string) {
    const saved = savedId ? treeFromThread(structuredClone(server.threads[savedId])) : undefined;
    chat = openChat({ savedId, newId: `chat-${++opened}`, queryClient, streamChat: server.stream, saved });
    leave?.();
    leave = enterChat(chat);
  }
  function shownWords(): string[] {
    const { input, editing, messages } = state();
    const texts = messages.map(({ parts }) => getTextFromParts(parts));
    const attachments = messages.flatMap((message) => message.attachments ?? []);
    const names = [...attachments, ...attachmentsOf(chat.staged.getState())].map(({ fileName }) => fileName);
    return [input, editing?.text, ...texts, ...names].join(" ").split(/\s+/);
  }
  const photo = (id: string) => ({
    id,
    fileName: id,
    fileSize: 0,
    mimeType: "image/png",
    uri: id,
    width: 0,
    height: 0,
  });

  /** All events, each with whether it is possible now. */
  function listEvents(word: string): [name: string, isPossible: unknown, happen: () => void][] {
    const turn = pick(server.running);
    const ended = pick(server.ended.filter(({ input }) => !answered.includes(input) && !deleted.has(input.chatId)));
    const saved = pick(Object.keys(server.threads).filter((id) => !deleted.has(id)));
    const isIdle = !isGenerating(state());
    const { editing, messages } = state();
    const failed = messages.findLast(({ error }) => error);
    const prompt = pick(messages.filter(({ role }) => role === "user"));
    const receive = (piece: string, isWhole = false) => {
      turn!.text += piece;
      server.take(turn!, isWhole);
      turn!.onReceived?.();
      turn!.onEvent({ event: "message", data: { data: { type: "text", index: 0, text: piece } } });
    };
    const receiveRest = () => (receive("Done", true), answered.push(turn!.input), turn!.close());
    const remove = () => {
      const { chatId } = chat;
      const gone = [...shownWords(), ...Object.values(server.threads[chatId] ?? {}).map(({ content }) => content)];
      words = words.filter((each) => !gone.join(" ").split(" ").includes(each));
      deleted.add(chatId);
      if (abortAnswer(chatId)) {
        delete server.threads[chatId];
        forgetChat(chatId);
      }
      open();
    };
    const refuse = () => (turn!.onEvent({ event: "error", data: { type: "RATE_LIMITED" } }), turn!.close());
    return [
      [`write ${word}`, true, () => state().setInput(`${state().input} ${word}`.trim())],
      [
        `edit a prompt to ${word}`,
        isIdle && !editing && prompt,
        () => state().setEditing({ messageId: prompt!.id, text: word }),
      ],
      [`stage ${word}`, true, () => chat.staged.getState().addPending([photo(word)])],
      ["send", isIdle && state().input, () => chat.send()],
      ["send", isIdle && state().input, () => chat.send()],
      ["try again", isIdle && failed, () => chat.regenerate(failed!)],
      ["stop", !isIdle, () => chat.stop()],
      ["new chat", true, () => open()],
      ["delete", messages.length > 0, remove],
      [`open ${saved}`, saved, () => open(saved)],
      ["restart", true, () => (leave?.(), (leave = undefined), resetAccountStores({ keepsUnsent: true }), open())],
      ["be accepted", turn, () => turn!.onReceived?.()],
      ["receive a piece", turn, () => receive("piece ")],
      ["receive the rest", turn, receiveRest],
      ["be refused", turn, refuse],
      ["end without a word", turn, () => turn!.close()],
      ["lose the connection", turn, () => turn!.close(new Error("Network request failed"))],
      ["arrive late", ended, () => server.take(ended!)],
    ];
  }

  open();
  const happened: string[] = [];
  for (let step = 1; step <= 14; step += 1) {
    const word = `w${step}`;
    const [name, , happen] = pick(listEvents(word).filter(([, isPossible]) => isPossible));
    happened.push(name);
    if (name.endsWith(word)) words.push(word);
    loadingMs = pick([0, 0, 400, 5000, "fails"]);
    happen();
    await jest.advanceTimersByTimeAsync(pick([1, 100, 6000]));
  }

  loadingMs = 0;
  for (const turn of server.running) turn.close(new Error("Network request failed"));
  await jest.advanceTimersByTimeAsync(10_000);
  const found = new Set(shownWords());
  for (const id of [...Object.keys(server.threads), ...words.map(() => undefined)]) {
    open(id);
    await jest.advanceTimersByTimeAsync(1000);
    shownWords().forEach((word) => found.add(word));
  }
  leave?.();
  const missing = words.filter((word) => !found.has(word));
  const shownElsewhere = Object.values(server.threads).flatMap((thread) => buildThread(treeFromThread(thread)));
  const hidden = answered.filter(
    ({ chatId, promptId }) => deleted.has(chatId) === shownElsewhere.some(({ id }) => id === promptId),
  );
  const faults = [...missing, ...hidden.map(({ chatId, content }) => `"${content}" of ${chatId} elsewhere`)];
  return faults.length > 0 ? `${seed}: ${happened.join(", ")}\n  missing ${faults.join(", ")}` : undefined;
}

test("everything that was written in new chats can be found, whatever the server keeps", async () => {
  global.requestAnimationFrame = (draw) => Number(setTimeout(draw, 16));
  global.cancelAnimationFrame = (id) => clearTimeout(id);
  for (const level of ["error", "warn", "info"] as const) jest.spyOn(logger, level).mockImplementation(() => {});
  jest
    .mocked(uploadChatAttachment)
    .mockImplementation(async ({ fileName }): Promise<ChatAttachment> => ({ id: fileName, fileName, type: "IMAGE" }));
  const losses: string[] = [];
  for (let seed = FIRST; seed < FIRST + COUNT; seed += 1) {
    jest.useFakeTimers({ now: 1_800_000_000_000 });
    const loss = await play(seed).catch((error: Error) => `${seed}: ${error.stack}`);
    resetAccountStores();
    jest.useRealTimers();
    if (loss) losses.push(loss);
  }
  const shortest = losses.sort((one, other) => one.length - other.length).slice(0, 5);
  expect({ count: losses.length, shortest }).toEqual({ count: 0, shortest: [] });
}, 3_600_000);
