import { focusManager, QueryClient } from "@tanstack/react-query";

import { uploadChatAttachment, type ChatAttachment } from "@/api/attachments";
import type { ChatTurnInput, StreamChat, StreamFrame } from "@/api/chats";
import type { ChatThread } from "@/api/records";
import { ChatStreamError, ServiceError } from "@/api/errors";
import { QOI } from "@/api/paged-queries";
import { QO } from "@/api/queries";
import { VIDEO_MODELS } from "@/models/media-models";
import { useModel } from "@/models/model-store";
import { resetAccountStores } from "@/utils/stores";

import { getTextFromParts } from "../parts/message-part";
import { isGenerating } from "../store/chat-store";
import { useCurrentChat } from "../store/current-chat";
import { loadDraft, useDrafts } from "../store/drafts";
import { useUnsavedExchanges } from "../store/unsaved-exchanges";
import { ROOT_ID } from "../tree/message-tree";
import { treeFromThread } from "../tree/saved-thread";
import { findAnsweringChat } from "./answering";
import type { ChatSession } from "./chat-session";
import { enterChat, forgetChat, openChat, abortAnswer } from "./open-chat";

jest.mock("@/platform/media/upload-file", () => ({ fileExists: async () => true }));
jest.mock("@/api/attachments", () => ({
  ...jest.requireActual<object>("@/api/attachments"),
  uploadChatAttachment: jest.fn(),
}));

/** A running request, whose stream the test controls. */
type Turn = {
  input: ChatTurnInput;
  signal: AbortSignal;
  /** The server stores the prompt, as it does before its first frame. */
  receive: () => void;
  play: (...frames: StreamFrame[]) => void;
  end: () => Promise<void>;
  fail: (failure: Error) => Promise<void>;
};

let turns: Turn[] = [];
let queryClient: QueryClient;
/** The chats as the server has stored them. */
let threads: Record<string, ChatThread> = {};
/** The server accepts prompts, but stores none. */
let keepsNothing = false;
let canLoadChats = true;

function store(
  chatId: string,
  { promptId, answerId, parentId, content }: ChatTurnInput,
  answer: string,
  isWhole: boolean,
) {
  if (keepsNothing) return;
  const thread = (threads[chatId] ??= {});
  const timestamp = Date.now();
  thread[promptId] ??= { id: promptId, parentId, role: "user", content, timestamp };
  thread[answerId] = { id: answerId, parentId: promptId, role: "assistant", content: answer, timestamp: timestamp + 1 };
  if (isWhole) thread[answerId].usage = { totals: {}, tools: {} };
}

/** Runs all pending promises, but no timers. */
const settle = () => jest.advanceTimersByTimeAsync(0);

const scriptedStream: StreamChat = async (pending, onEvent, signal, onReceived) => {
  if (!signal) throw new Error("A turn can be stopped.");
  const input = await pending;
  const { promise, resolve, reject } = Promise.withResolvers<void>();
  signal.addEventListener("abort", () => reject(new Error("Aborted")));
  let answer: string | undefined;
  const receive = () => {
    if (answer !== undefined) return;
    store(input.chatId, input, (answer = ""), false);
    onReceived?.();
  };
  turns.push({
    input,
    signal,
    receive,
    play: (...frames) => {
      receive();
      for (const frame of frames) {
        if (frame.event === "message" && frame.data.data.type === "text") answer += frame.data.data.text;
        if (!signal.aborted) store(input.chatId, input, answer!, false);
        onEvent(frame);
      }
    },
    end: () => {
      if (answer !== undefined) store(input.chatId, input, answer, true);
      resolve();
      return settle();
    },
    fail: (failure) => (reject(failure), settle()),
  });
  return promise;
};

const text = (piece: string): StreamFrame => ({
  event: "message",
  data: { data: { type: "text", index: 0, text: piece } },
});

/** The tree of a chat as it would be loaded now. */
const loadTree = (chatId = "chat") => treeFromThread({ ...threads[chatId] });

/** Opens a chat in which "Hi" was answered with "Hello", or another. */
function open(options: Partial<Parameters<typeof openChat>[0]> = { savedId: "chat" }) {
  const saved = options.savedId ? loadTree(options.savedId) : undefined;
  const chat = openChat({ newId: "new", queryClient, streamChat: scriptedStream, saved, ...options });
  return { chat, leave: enterChat(chat) };
}

/** Simulates a restart of the app: only stored state is left. */
function restart() {
  resetAccountStores({ keepsUnsent: true });
  queryClient.removeQueries({ queryKey: ["thread"] });
}

const send = async (chat: ChatSession, prompt: string) => {
  chat.chatStore.getState().setInput(prompt);
  chat.send();
  await settle();
};

const last = () => turns.at(-1)!;

const thread = ({ chatStore }: ChatSession) =>
  chatStore
    .getState()
    .messages.map(({ role, status, parts, error }) =>
      [role === "user" ? "-" : status, getTextFromParts(parts), error?.message, error?.type].filter(Boolean).join(" "),
    );

beforeEach(() => {
  jest.useFakeTimers({ now: Date.now() + 1000 });
  global.requestAnimationFrame = (draw) => Number(setTimeout(draw, 16));
  global.cancelAnimationFrame = (frame) => clearTimeout(frame);
  jest.spyOn(console, "error").mockImplementation();
  jest.spyOn(QO, "ChatHistoryById").mockImplementation(
    (chatId) =>
      ({
        queryKey: ["thread", chatId],
        queryFn: async () => {
          if (!canLoadChats) throw new Error("Network request failed");
          return { data: { thread: JSON.parse(JSON.stringify(threads[chatId] ?? {})) } };
        },
        retry: false,
      }) as never,
  );
  turns = [];
  keepsNothing = false;
  canLoadChats = true;
  threads = {
    chat: {
      prompt: { id: "prompt", role: "user", content: "Hi", timestamp: 1 },
      answer: { id: "answer", role: "assistant", parentId: "prompt", content: "Hello", timestamp: 2 },
    },
  };
  queryClient = new QueryClient();
  queryClient.setQueryData(QO.ModelCatalog.queryKey, [
    { id: "luna", label: "Luna", archived: false, default: true, paid: false, isNew: false, importance: 1 },
  ]);
});
afterEach(() => {
  resetAccountStores();
  useModel.setState(useModel.getInitialState());
  queryClient.clear();
});

const LOST = "Connection lost. Check your internet and try again.";
const NOTHING = "Zephal could not answer.";
const LIMITED = "Too many requests right now. Wait a moment and try again.";

test.each<{
  name: string;
  play: (chat: ChatSession) => unknown;
  /** What becomes of "And?" and its answer. */
  shown: string;
  follows: "answer" | "new answer";
}>([
  {
    name: "a good answer",
    play: () => (last().play(text("Fine"), text(" thanks!")), last().end()),
    shown: "SUCCESS Fine thanks!",
    follows: "new answer",
  },
  {
    name: "one stopped before it began",
    play: (chat) => (last().receive(), chat.stop()),
    shown: "ERROR",
    follows: "new answer",
  },
  {
    name: "one stopped halfway, whatever still arrives",
    play: (chat) => (last().play(text("Fine!")), chat.stop(), last().play(text(" Not."))),
    shown: "SUCCESS Fine!",
    follows: "new answer",
  },
  {
    name: "one stopped while the request hangs",
    play: (chat) => chat.stop(),
    shown: "ERROR",
    follows: "answer",
  },
  {
    name: "one refused in its stream, with the last refusal",
    play: () => {
      last().play(
        { event: "error", data: { type: "OTHER" } },
        { event: "error", data: { type: "RATE_LIMITED" } },
        text("Fi"),
      );
      return last().end();
    },
    shown: `ERROR Fi ${LIMITED} RATE_LIMITED`,
    follows: "answer",
  },
  {
    name: "one refused at once",
    play: () => last().fail(new ServiceError("No", 429, "RATE_LIMITED")),
    shown: `ERROR ${LIMITED}`,
    follows: "answer",
  },
  {
    name: "one cut off",
    play: () => (last().play(text("Fi")), last().fail(new ChatStreamError(new Error("Connection lost"), 1, 0))),
    shown: `ERROR Fi ${LOST}`,
    follows: "answer",
  },
  {
    name: "one that brought nothing to show",
    play: () => (last().play({ event: "metadata", data: { payload: { model: "sol" } } }), last().end()),
    shown: `ERROR ${NOTHING}`,
    follows: "answer",
  },
  { name: "one without a single frame", play: () => last().end(), shown: `ERROR ${LOST}`, follows: "answer" },
])("after $name, nothing is lost, and the next prompt follows the $follows", async ({ play, shown, follows }) => {
  const { chat } = open();
  await send(chat, "And?");
  expect(last().input).toMatchObject({ chatId: "chat", content: "And?", parentId: "answer", model: "luna" });
  expect(chat.chatStore.getState().input).toBe("");
  expect(isGenerating(chat.chatStore.getState())).toBe(true);
  await play(chat);
  await settle();
  const before = ["- Hi", "SUCCESS Hello", "- And?", shown];
  expect(thread(chat)).toEqual(before);
  expect(isGenerating(chat.chatStore.getState())).toBe(false);
  expect(findAnsweringChat("chat")).toBeUndefined();

  restart();
  const again = open().chat;
  expect(thread(again)).toEqual(before);
  const parentId = follows === "answer" ? "answer" : last().input.answerId;
  await send(again, "Next");
  expect(last().input.parentId).toBe(parentId);
  last().play(text("Yes"));
  await last().end();
  const after = [...before, "- Next", "SUCCESS Yes"];
  expect(thread(again)).toEqual(after);

  restart();
  expect(thread(open().chat)).toEqual(after);
});

test("a restart in the middle of an answer keeps the prompt, and what the server has of the answer", async () => {
  await send(open().chat, "And?");
  last().play(text("Fi"));
  restart();
  const { chat } = open();
  expect(thread(chat)).toEqual(["- Hi", "SUCCESS Hello", "- And?", `ERROR Fi ${LOST}`]);
  chat.regenerate(chat.chatStore.getState().messages.at(-1)!);
  await settle();
  expect(last().input).toMatchObject({ promptId: turns[0]!.input.promptId, parentId: "answer" });
  last().play(text("Fine"));
  await last().end();
  expect(thread(chat)).toEqual(["- Hi", "SUCCESS Hello", "- And?", "SUCCESS Fine"]);
  expect(useUnsavedExchanges.getState().chats).toEqual({});
});

test.each([
  { name: "had been loaded", canLoad: true, kept: [] },
  { name: "had not", canLoad: false, kept: ["- One", "SUCCESS One!", "- Two", "SUCCESS Two!"] },
])(
  "prompts keep their order when another device deletes their chat, whose answers $name",
  async ({ canLoad, kept }) => {
    const { chat } = open();
    const answer = async (prompt: string) => {
      await send(chat, prompt);
      last().play(text(`${prompt}!`));
      await last().end();
    };
    canLoadChats = canLoad;
    await answer("One");
    await answer("Two");
    threads = {};
    canLoadChats = true;
    await send(chat, "Stopped");
    chat.stop();
    await settle();
    await answer("Three");
    await answer("Four");
    const shown = [...kept, "- Stopped", "ERROR", "- Three", "SUCCESS Three!", "- Four", "SUCCESS Four!"];
    expect(thread(chat)).toEqual(shown);
    restart();
    expect(thread(open().chat)).toEqual(shown);
  },
);

test("a failed prompt is sent again at the end of the chat", async () => {
  const { chat } = open();
  await send(chat, "One");
  await last().fail(new Error("Network request failed"));
  await send(chat, "Two");
  last().play(text("2"));
  await last().end();
  expect(thread(chat)).toEqual(["- Hi", "SUCCESS Hello", "- One", `ERROR ${LOST}`, "- Two", "SUCCESS 2"]);

  chat.regenerate(chat.chatStore.getState().messages[3]!);
  await settle();
  expect(last().input).toMatchObject({ content: "One", parentId: turns[1]!.input.answerId });
  last().play(text("1"));
  await last().end();
  expect(thread(chat)).toEqual(["- Hi", "SUCCESS Hello", "- Two", "SUCCESS 2", "- One", "SUCCESS 1"]);
});

test("a prompt stays when the server has received it after all, beside later ones", async () => {
  const { chat } = open();
  await send(chat, "One");
  last().play({ event: "error", data: { type: "RATE_LIMITED" } });
  await last().end();
  await send(chat, "Two");
  store("chat", last().input, "", false);
  chat.stop();
  await settle();
  await send(chat, "Three");
  last().play(text("3"));
  await last().end();
  const shown = [
    ...["- Hi", "SUCCESS Hello"],
    ...["- One", `ERROR ${LIMITED} RATE_LIMITED`],
    ...["- Two", "ERROR"],
    ...["- Three", "SUCCESS 3"],
  ];
  expect(thread(chat)).toEqual(shown);
  chat.chatStore.getState().mergeSaved(loadTree());
  expect(thread(chat)).toEqual(shown);
  restart();
  expect(thread(open().chat)).toEqual(shown);
});

test("a stopped prompt that the server receives late hides no later messages, also after a restart", async () => {
  const { chat } = open();
  await send(chat, "Slow");
  const slow = last().input;
  chat.stop();
  await settle();
  await send(chat, "Quick");
  last().play(text("Done"));
  await last().end();
  restart();
  jest.advanceTimersByTime(1000);
  store("chat", slow, "", false);
  const again = open().chat;
  await settle();
  expect(thread(again).filter((line) => /Quick|Done/.test(line))).toEqual(["- Quick", "SUCCESS Done"]);
});

test("the text of a new chat that the server never received comes back in the field of the next", async () => {
  const { chat, leave } = openNew("one");
  await send(chat, "One");
  await last().fail(new Error("Network request failed"));
  chat.chatStore.getState().setInput("Two");
  leave();
  restart();
  expect(inputOf(openNew("two"))).toBe("One\n\nTwo");
});

const openNew = (newId: string) => open({ savedId: undefined, newId });
const inputOf = ({ chat }: { chat: ChatSession }) => chat.chatStore.getState().input;

test("each new chat keeps its own text", async () => {
  const one = openNew("one");
  await send(one.chat, "One");
  one.leave();
  const two = openNew("two");
  expect(inputOf(two)).toBe("");
  two.chat.chatStore.getState().setInput("Two");
  last().receive();
  two.leave();
  const three = openNew("three");
  expect(inputOf(three)).toBe("Two");
  three.chat.chatStore.getState().setInput("");

  await send(three.chat, "Three");
  three.leave();
  await last().fail(new Error("Network request failed"));
  expect(inputOf(openNew("four"))).toBe("Three");
});

test("a draft that was opened twice, as in two tabs, becomes two chats", async () => {
  openNew("one").chat.chatStore.getState().setInput("One");
  restart();
  const { chat } = openNew("two");
  await send(chat, chat.chatStore.getState().input);
  expect(last().input).toMatchObject({ chatId: "two", content: "One" });
});

test.each([
  { name: "before the server knows it", remove: abortAnswer },
  { name: "right after its first prompt", remove: (id: string) => (last().receive(), forgetChat(id)) },
])("a new chat that is deleted $name leaves nothing behind", async ({ remove }) => {
  const { chat, leave } = openNew("one");
  await send(chat, "One");
  chat.chatStore.getState().setInput("Two");
  leave();
  remove("one");
  await settle();
  expect(inputOf(openNew("two"))).toBe("");
  expect([useDrafts.getState().drafts, useUnsavedExchanges.getState().chats]).toEqual([{}, {}]);
});

test("a new chat whose prompt arrived unnoticed is known from then on", async () => {
  const { chat } = openNew("one");
  await send(chat, "One");
  store("one", last().input, "", false);
  await last().fail(new Error("Network request failed"));
  expect(chat.chatStore.getState().isSaved).toBe(true);
  expect(thread(chat)).toEqual(["- One", `ERROR ${LOST}`]);
  expect(inputOf(openNew("two"))).toBe("");
});

test.each<{ name: string; play: () => unknown }>([
  { name: "is lost", play: () => (last().receive(), last().fail(new ChatStreamError(new Error("Lost"), 0, 0))) },
  { name: "is empty", play: () => (last().receive(), last().end()) },
  { name: "is a refusal", play: () => (last().play({ event: "error", data: { type: "OTHER" } }), last().end()) },
  { name: "breaks off", play: () => (last().play(text("Fi")), last().fail(new Error("Network request failed"))) },
])("a new chat whose response $name comes back in the next if the server keeps nothing of it", async ({ play }) => {
  keepsNothing = true;
  const { chat, leave } = openNew("one");
  await send(chat, "One");
  await play();
  await settle();
  expect(chat.chatStore.getState().isSaved).toBe(false);
  leave();
  const next = openNew("two");
  expect(inputOf(next)).toBe("One");
  next.leave();
  restart();
  expect(inputOf(openNew("three"))).toBe("One");
});

test("the first key typed loads new messages, so that sending doesn't wait", async () => {
  const { chat } = open();
  const load = jest.spyOn(queryClient, "fetchQuery");
  const type = (input: string) => chat.chatStore.getState().setInput(input);
  ["H", "He", "Here"].forEach(type);
  await settle();
  load.mockImplementation(() => new Promise(() => {}));
  chat.send();
  await settle();
  expect(load).toHaveBeenCalledTimes(1);
  expect(last().input.content).toBe("Here");
});

test("without any data the answer is loaded from the server, and awaited as long as it isn't complete", async () => {
  const { chat } = open();
  await send(chat, "And?");
  last().play(text("Fi"));
  await jest.advanceTimersByTimeAsync(200_000);
  expect(thread(chat).at(-1)).toBe("STREAMING");
  store("chat", last().input, "Fine thanks", true);
  await jest.advanceTimersByTimeAsync(60_000);
  expect(thread(chat).at(-1)).toBe("SUCCESS Fine thanks");
  expect(last().signal.aborted).toBe(true);
});

test("a request that hangs fails after a minute, unless the server has its prompt", async () => {
  const { chat } = open();
  await send(chat, "And?");
  store("chat", last().input, "", false);
  await jest.advanceTimersByTimeAsync(61_000);
  expect(thread(chat).at(-1)).toBe("LOADING");
  delete threads.chat![last().input.promptId];
  await jest.advanceTimersByTimeAsync(60_000);
  expect(thread(chat).at(-1)).toBe("ERROR This is taking too long. Please try again.");
  expect(last().signal.aborted).toBe(true);
});

test("a chat is loaded once a prompt, after its turn", async () => {
  const { chat } = open();
  const load = jest.spyOn(queryClient, "fetchQuery");
  for (const prompt of ["One", "Two", "Three"]) {
    await send(chat, prompt);
    last().play(text("Yes"));
    await last().end();
    await jest.advanceTimersByTimeAsync(60_000);
  }
  expect(load).toHaveBeenCalledTimes(4);
});

test("after a turn the chat has the tree that its screen makes of the cached response", async () => {
  const { chat } = open();
  await send(chat, "And?");
  last().play(text("Fine"));
  await last().end();
  const { data } = queryClient.getQueryData<{ data: { thread: ChatThread } }>(["thread", "chat"])!;
  expect(Object.keys(data.thread)).toHaveLength(4);
  expect(chat.chatStore.getState().saved).toBe(treeFromThread(data.thread));
});

/** Another device continues the chat. */
function sendElsewhere(content: string, parentId: string): void {
  const other = { chatId: "chat", promptId: content, answerId: `${content}-answer`, parentId, content };
  store("chat", { ...other, model: "luna", referencedChats: [] }, "Yes", true);
}

test("a prompt follows the messages of another device, also when that has answered since the last turn", async () => {
  const { chat } = open();
  sendElsewhere("One", "answer");
  await send(chat, "Two");
  expect(last().input.parentId).toBe("One-answer");
  last().play(text("Yes"));
  await last().end();
  sendElsewhere("Three", last().input.answerId);
  await jest.advanceTimersByTimeAsync(61_000);
  await send(chat, "Four");
  last().play(text("Yes"));
  await last().end();
  const prompts = thread(chat).filter((line) => line.startsWith("-"));
  expect(prompts).toEqual(["- Hi", "- One", "- Two", "- Three", "- Four"]);
});

test("an answered prompt stays when another device continues it while it is edited here", async () => {
  const { chat } = open();
  canLoadChats = false;
  await send(chat, "One");
  last().play(text("Yes"));
  await last().end();
  const { answerId } = last().input;
  chat.edit(chat.chatStore.getState().messages.at(-2)!, "Two");
  await settle();
  last().play(text("Yes"));
  await last().end();
  await jest.advanceTimersByTimeAsync(1000);
  sendElsewhere("Three", answerId);
  chat.chatStore.getState().mergeSaved(loadTree());
  const prompts = thread(chat).filter((line) => line.startsWith("-"));
  expect(prompts).toEqual(["- Hi", "- Two", "- One", "- Three"]);
});

test("an answer whose connection was lost shows what the server has of it when the app comes back", async () => {
  const { chat } = open();
  await send(chat, "And?");
  last().play(text("Fi"));
  await last().fail(new ChatStreamError(new Error("Connection lost"), 1, 0));
  const comeBack = () => {
    focusManager.setFocused(false);
    focusManager.setFocused(true);
    return settle();
  };
  store("chat", last().input, "Fine th", false);
  await comeBack();
  expect(thread(chat).at(-1)).toBe(`ERROR Fine th ${LOST}`);
  store("chat", last().input, "Fine thanks", true);
  await comeBack();
  expect(thread(chat).at(-1)).toBe("SUCCESS Fine thanks");
});

test("the first answer of a chat is whole when only its connection was cut", async () => {
  const { chat } = open({ savedId: undefined });
  await send(chat, "Tides?");
  last().play(text("The moon"));
  const { answerId } = last().input;
  Object.assign(threads.new![answerId]!, { content: "The moon pulls.", usage: { totals: {}, tools: {} } });
  await last().fail(new ChatStreamError(new Error("Software caused connection abort"), 1, 0));
  expect(thread(chat)).toEqual(["- Tides?", "SUCCESS The moon pulls."]);
});

test("a stopped answer shows what the server has made of it since", async () => {
  const { chat } = open();
  await send(chat, "Draw");
  last().play(text("Here:"));
  chat.stop();
  await settle();
  store("chat", last().input, "Here:![Sun](https://x/sun.png)", true);
  const reopened = await queryClient.fetchQuery({ ...QO.ChatHistoryById("chat"), staleTime: Infinity });
  chat.chatStore.getState().mergeSaved(treeFromThread(reopened.data.thread));
  expect(chat.chatStore.getState().messages.at(-1)?.parts).toMatchObject([{ text: "Here:" }, { type: "image" }]);
});

/** Stages a photo whose upload the test ends. */
function stagePhoto({ staged }: ChatSession) {
  const upload = Promise.withResolvers<ChatAttachment>();
  jest.mocked(uploadChatAttachment).mockReturnValue(upload.promise);
  const photo = {
    id: "photo",
    fileName: "a.jpg",
    fileSize: 0,
    mimeType: "image/jpeg",
    uri: "file:a",
    width: 0,
    height: 0,
  };
  staged.getState().addPending([photo]);
  return upload;
}
const uploaded: ChatAttachment = { id: "server-photo", type: "IMAGE", gcsId: "stored" };

test("a photo alone is sent once it is uploaded, in the place of its preview", async () => {
  const { chat } = open();
  const upload = stagePhoto(chat);
  await send(chat, "");
  const sent = () => chat.chatStore.getState().messages.at(-2);
  expect(sent()).toMatchObject({ parts: [], attachments: [{ id: "photo", url: "file:a", gcsId: "" }] });
  expect(chat.staged.getState().images).toEqual([]);
  expect(turns).toEqual([]);

  upload.resolve(uploaded);
  await settle();
  expect(last().input.attachments).toEqual([uploaded]);
  expect(sent()?.attachments).toEqual([uploaded]);
});

test("after a restart, a photo that was still going up does so again with the next try", async () => {
  const { chat } = open();
  stagePhoto(chat);
  await send(chat, "");
  restart();
  const again = open().chat;
  expect(thread(again)).toEqual(["- Hi", "SUCCESS Hello", "-", `ERROR ${LOST}`]);
  jest.mocked(uploadChatAttachment).mockResolvedValue(uploaded);
  again.regenerate(again.chatStore.getState().messages.at(-1)!);
  await settle();
  expect(last().input.attachments).toEqual([uploaded]);
});

test("a photo is uploaded for its prompt also when another device changes the chat meanwhile", async () => {
  const { chat } = open();
  const upload = stagePhoto(chat);
  await send(chat, "Where is this?");
  const edit = { promptId: "edit", answerId: "other", parentId: ROOT_ID, content: "Hello" } as ChatTurnInput;
  store("chat", edit, "Hi", true);
  chat.chatStore.getState().mergeSaved(loadTree());
  upload.resolve(uploaded);
  await settle();
  expect(last().input).toMatchObject({ attachments: [uploaded], parentId: "other" });
});

test("a model that is chosen while a photo uploads counts from the next prompt on, with its switch of magic", async () => {
  const chooseMagic = (isEnabled: boolean) =>
    queryClient.setQueryData(QO.UserSettings.queryKey, { data: { zephalMagic: { isEnabled } } });
  chooseMagic(true);
  const { chat } = open();
  const upload = stagePhoto(chat);
  await send(chat, "Where is this?");
  chooseMagic(false);
  useModel.setState({ pickedModel: "sol" });
  upload.resolve(uploaded);
  await settle();
  expect(last().input).toMatchObject({ model: "luna", isMagic: true });
});

test("a video model gets at most three photos, also when it was chosen in another chat", async () => {
  const { chat, leave } = open();
  const photos = ["1", "2", "3", "4"].map((id) => ({ ...uploaded, id }));
  chat.staged.getState().putBack(photos);
  leave();
  useModel.setState({ selectedMediaModel: VIDEO_MODELS[0] });
  open();
  await send(chat, "Let it move");
  expect([turns.length, chat.staged.getState().images.length]).toEqual([0, 4]);
  const error = { message: "Maximum 3 images allowed for video generation." };
  expect(chat.chatStore.getState()).toMatchObject({ input: "Let it move", error });
  chat.staged.getState().remove("4");
  await send(chat, "Let it move");
  expect(last().input).toMatchObject({ attachments: photos.slice(0, 3), videoModel: VIDEO_MODELS[0]!.id });
});

test("a video model that is chosen after a prompt gets no more than three photos of it", async () => {
  const { chat } = open();
  chat.staged.getState().putBack(["1", "2", "3", "4"].map((id) => ({ ...uploaded, id })));
  await send(chat, "Let it move");
  await last().fail(new Error("Network request failed"));
  useModel.setState({ selectedMediaModel: VIDEO_MODELS[0] });
  const error = { message: "Maximum 3 images allowed for video generation." };
  const [prompt, answer] = chat.chatStore.getState().messages.slice(-2);
  const count = turns.length;
  for (const again of [() => chat.regenerate(answer!), () => chat.edit(prompt!, "Let it fly")]) {
    again();
    await settle();
    expect(turns).toHaveLength(count);
    expect(chat.chatStore.getState().messages.at(-1)).toMatchObject({ status: "ERROR", error });
  }
});

test("what is staged stays with its chat until it is sent, also over a restart", async () => {
  const { chat, leave } = open();
  stagePhoto(chat).resolve(uploaded);
  chat.staged.getState().setChatRef({ id: "other", label: "Trip" });
  await settle();
  leave();
  const other = openNew("new");
  expect(other.chat.staged.getState().images).toEqual([]);
  other.leave();
  const back = open();
  expect(back.chat.staged.getState().images).toHaveLength(1);
  back.leave();
  restart();
  const again = open();
  await send(again.chat, "Where is this?");
  expect(last().input).toMatchObject({ attachments: [uploaded], referencedChats: ["other"] });
  again.leave();
  restart();
  expect(open().chat.staged.getState()).toMatchObject({ images: [], chatRef: null });
});

test("a half-done edit outlives a restart, and goes on in the composer when its prompt is gone", async () => {
  const state = () => open().chat.chatStore.getState();
  const edit = { messageId: "prompt", text: "Hi there" };
  state().setEditing(edit);
  restart();
  expect(state().editing).toEqual(edit);
  threads.chat = { other: { id: "other", role: "user", content: "Good day", timestamp: 1 } };
  state().mergeSaved(loadTree());
  expect(state()).toMatchObject({ editing: null, input: "Hi there" });
  restart();
  expect(state()).toMatchObject({ editing: null, input: "Hi there" });
});

test("the next new chat restores what the server never received, photos and references included", async () => {
  const { chat, leave } = openNew("one");
  stagePhoto(chat).resolve(uploaded);
  chat.staged.getState().setChatRef({ id: "other", label: "Trip" });
  await send(chat, "Where is this?");
  const lost = last().input;
  await last().fail(new Error("Network request failed"));
  restart();
  leave();

  const next = openNew("two");
  expect(inputOf(next)).toBe("Where is this?");
  expect(next.chat.staged.getState()).toMatchObject({ images: [{ attachment: uploaded }], chatRef: { label: "Trip" } });
  next.leave();
  const again = openNew("three").chat;
  await send(again, "Where is that?");
  expect(last().input).toMatchObject({ attachments: [uploaded], referencedChats: ["other"] });
  last().play(text("In Rome"));
  store("one", lost, "In Paris", true);
  await last().end();
  expect(thread(again)).toEqual([expect.stringContaining("Where is that?"), "SUCCESS In Rome"]);
  expect(thread(open({ savedId: "one" }).chat)).toEqual([expect.stringContaining("is this?"), "SUCCESS In Paris"]);
  expect(inputOf(openNew("four"))).toBe("");
});

test.each([
  { name: "answered", finish: () => last().end() },
  { name: "stopped in the middle of its answer", finish: (chat: ChatSession) => (chat.stop(), settle()) },
])("a new chat that was $name is on the server, also while it can't be looked up", async ({ finish }) => {
  canLoadChats = false;
  const { chat, leave } = openNew("one");
  await send(chat, "One");
  last().play(text("1"));
  await finish(chat);
  expect(chat.chatStore.getState().isSaved).toBe(true);
  chat.regenerate(chat.chatStore.getState().messages.at(-1)!);
  await settle();
  await last().fail(new Error("Network request failed"));
  leave();
  expect(inputOf(openNew("two"))).toBe("");
  expect(abortAnswer("one")).toBe(true);
  restart();
  expect(inputOf(openNew("three"))).toBe("");
});

test("a new chat that the server turns out to have keeps its messages, and the next one the unsent prompt", async () => {
  const { chat, leave } = openNew("one");
  await send(chat, "One");
  const lost = last().input;
  await last().fail(new Error("Network request failed"));
  leave();
  openNew("two").leave();
  store("one", lost, "1", true);
  const known = open({ savedId: "one" });
  expect([thread(known.chat), inputOf(known)]).toEqual([["- One", "SUCCESS 1"], ""]);
  expect(inputOf(openNew("three"))).toBe("One");
});

test.each([
  { name: "stopped while its photo uploads", isStopped: true, shown: "ERROR" },
  { name: "whose photo can't be uploaded", isStopped: false, shown: "ERROR Something went wrong. Please try again." },
])("a prompt $name is never sent, and nothing follows it", async ({ isStopped, shown }) => {
  const { chat } = open();
  const upload = stagePhoto(chat);
  await send(chat, "Look");
  if (isStopped) chat.stop();
  else upload.reject(new Error("No"));
  await settle();
  expect(thread(chat)).toEqual(["- Hi", "SUCCESS Hello", "- Look", shown]);
  expect(isGenerating(chat.chatStore.getState())).toBe(false);
  upload.resolve(uploaded);
  await settle();
  expect(turns).toEqual([]);

  await send(chat, "Next");
  expect(last().input.parentId).toBe("answer");
});

test("a prompt waits in the composer while an answer runs", async () => {
  const { chat } = open();
  await send(chat, "One");
  await send(chat, "Two");
  expect(turns).toHaveLength(1);
  expect(chat.chatStore.getState().input).toBe("Two");
});

test("the end of one turn leaves the next alone, however long the lists take", async () => {
  const list = Promise.withResolvers<void>();
  jest.spyOn(queryClient, "invalidateQueries").mockReturnValue(list.promise);
  const { chat } = open();
  await send(chat, "One");
  await last().end();
  await send(chat, "Two");
  list.resolve();
  await settle();
  expect(isGenerating(chat.chatStore.getState())).toBe(true);
  chat.stop();
  expect(last().signal.aborted).toBe(true);
});

test("a regenerated answer and an edited prompt show in the place of the old ones", async () => {
  const { chat } = open();
  const message = (id: string) => chat.chatStore.getState().saved.get(id)!;
  chat.regenerate(message("answer"));
  await settle();
  expect(last().input).toMatchObject({ promptId: "prompt", content: "Hi", parentId: ROOT_ID });
  last().play(text("Hey"));
  await last().end();
  expect(thread(chat)).toEqual(["- Hi", "SUCCESS Hey"]);

  chat.edit(message("prompt"), "Good day");
  await settle();
  expect(last().input).toMatchObject({ content: "Good day", parentId: ROOT_ID });
  last().play(text("Good evening"));
  await last().end();
  expect(thread(chat)).toEqual(["- Good day", "SUCCESS Good evening"]);
  expect(message("answer").parts).toEqual([{ type: "text", text: "Hello" }]);
});

test("an answer goes on when its chat is left, and a later screen shows and stops it", async () => {
  const before = loadTree();
  const first = open();
  await send(first.chat, "And?");
  last().play(text("Fine"));
  first.leave();
  const other = open({ savedId: undefined });
  await send(other.chat, "New here");
  other.leave();

  const again = open();
  turns[0]!.play(text(" thanks"));
  expect(thread(again.chat)).toEqual(["- Hi", "SUCCESS Hello", "- And?", "STREAMING"]);
  jest.advanceTimersByTime(100);
  expect(again.chat.streamingStore.get()).toEqual([{ type: "text", text: "Fine thanks" }]);
  // The server's copy lacks the prompt.
  again.chat.chatStore.getState().mergeSaved(before);
  again.chat.stop();
  await settle();
  expect(thread(again.chat)).toEqual(["- Hi", "SUCCESS Hello", "- And?", "SUCCESS Fine thanks"]);
  expect(turns[1]!.signal.aborted).toBe(false);
});

test("a new chat answers under its own id, and its draft is gone", async () => {
  const { chat, leave } = open({ savedId: undefined, projectId: "project" });
  chat.chatStore.getState().setInput("Hi");
  expect(loadDraft("new")).toMatchObject({ text: "Hi", newChat: { projectId: "project" } });
  expect(useCurrentChat.getState().chatId).toBeUndefined();
  await send(chat, "Hi");
  expect(last().input).toMatchObject({ chatId: "new", parentId: ROOT_ID, projectId: "project" });
  last().receive();
  await settle();
  expect(loadDraft("new")).toBeUndefined();
  expect(useCurrentChat.getState().chatId).toBe("new");
  expect(chat.glow.getState()).toEqual({ seq: 1, sustain: true });
  last().play(text("Hello"));
  expect(chat.glow.getState()).toEqual({ seq: 1, sustain: false });
  leave();
  expect(useCurrentChat.getState().chatId).toBeUndefined();
});

test("a chat that was turned into a project sends its prompts with that project", async () => {
  open().leave();
  const { chat } = open({ savedId: "chat", projectId: "project" });
  await send(chat, "And?");
  expect(last().input.projectId).toBe("project");
});

test("signing out stops every answer", async () => {
  await send(open().chat, "One");
  await send(open({ savedId: undefined }).chat, "Two");
  resetAccountStores();
  expect(turns.map(({ signal }) => signal.aborted)).toEqual([true, true]);
});

test("a chat that was on screen at a sign-out is opened anew by the next account", async () => {
  const { chat, leave } = open();
  await send(chat, "One");
  resetAccountStores();
  leave();
  await settle();
  const again = open().chat;
  expect(isGenerating(again.chatStore.getState())).toBe(false);
  expect(thread(again)).toEqual(["- Hi", "SUCCESS Hello"]);
  again.chatStore.getState().setInput("Two");
  expect(loadDraft("chat")?.text).toBe("Two");
});

test("a reference to another chat goes with the text, and not without", async () => {
  const { chat } = open();
  stagePhoto(chat);
  chat.staged.getState().setChatRef({ id: "other", label: "Trip" });
  await send(chat, " ");
  expect(chat.chatStore.getState()).toMatchObject({
    input: " ",
    error: { message: "Add a message before sending referenced chats." },
  });
  expect(chat.staged.getState().images).toHaveLength(1);

  chat.staged.getState().takeAll();
  chat.staged.getState().setChatRef({ id: "other", label: "Trip" });
  await send(chat, " Go on ");
  expect(last().input).toMatchObject({
    content: '<chat-ref data-id="other" data-label="Trip"></chat-ref> Go on',
    referencedChats: ["other"],
  });
});

test("events of the stream update the answer, the usage and the lists", async () => {
  const { chat } = open();
  queryClient.setQueryData(QO.UserStatus.queryKey, { data: { userPlan: "FREE" } });
  queryClient.setQueryData(QOI.ChatHistory.queryKey, { pages: [], pageParams: [] });
  await send(chat, "Paint a sun");
  last().play(
    { event: "metadata", data: { payload: { model: "sol" } } },
    { event: "message", data: { data: { type: "toolCall", toolCall: { arguments: '{"aspectRatio":"1:1"}' } } } },
    { event: "attachments", data: { payload: [{ id: "link", type: "LINK" }] } },
    { event: "attachments", data: { payload: [uploaded, { id: "link", type: "LINK" }] } },
    { event: "turnUsage", data: { totals: { queries: 1 } } },
    { event: "turnUsage", data: { totals: { queries: 2 }, tools: {} } },
    { event: "ad", data: {} },
    { event: "ad", data: { ad: { title: "Paint" } } },
    { event: "usage", data: { features: {}, userPlan: undefined } },
    { event: "unknown", name: "later", data: null },
  );
  await last().end();
  expect(chat.chatStore.getState().messages.at(-1)).toMatchObject({
    status: "SUCCESS",
    modelId: "sol",
    mediaAspectRatio: "1:1",
    attachments: [uploaded],
    usage: { totals: { queries: 2 }, tools: {} },
    ad: { title: "Paint" },
  });
  expect(queryClient.getQueryData(QO.UserStatus.queryKey)).toEqual({ data: { userPlan: "FREE", features: {} } });
  expect(queryClient.getQueryState(QOI.ChatHistory.queryKey)?.isInvalidated).toBe(true);
});
