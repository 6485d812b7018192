import { QueryClient, QueryClientProvider, useInfiniteQuery, useQuery } from "@tanstack/react-query";
import { act, renderHook } from "@testing-library/react-native";
import type { PropsWithChildren } from "react";

import { useWithChanges } from "@/api/chat-changes";
import { QOI } from "@/api/paged-queries";
import { QO } from "@/api/queries";
import type { ChatHistoryItem } from "@/api/records";
import { refusal, serveRequests, success, type SentRequest } from "@/api/test-support";
import { showAlert } from "@/design/dialogs/show-alert";
import { logger } from "@/utils/logger";
import { resetAccountStores } from "@/utils/stores";

import type { AddOperation } from "../../backend/api";
import { newUser } from "../../backend/areas/account";
import { foldersArea } from "../../backend/areas/folders";
import { historyArea } from "../../backend/areas/history";
import { emptyState, type Chat } from "../../backend/state";
import { useChatActions, useFolderActions } from "./chat-actions";

jest.mock("hono", () => ({ Hono: class {} }));
jest.mock("@/design/dialogs/show-alert", () => ({ showAlert: jest.fn() }));
let mockCount = 0;
jest.mock("@/platform/device/random-uuid", () => ({ randomUUID: () => `folder ${++mockCount}` }));

const SEQUENCES = Number(process.env.COUNT ?? 30);
const FIRST = Number(process.env.FIRST ?? 1);
const STEPS = 12;
const CHATS = ["a", "b", "c", "d", "e"];

const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

/** A pseudo-random choice: the same seed always makes the same ones. */
function chooseFrom(seed: number) {
  let state = seed * 7919;
  return <Item,>(items: readonly Item[]): Item => {
    state = (state * 48271) % 0x7fffffff;
    return items[state % items.length]!;
  };
}

/** The stand-in server's chats and folders, behind a network that is slow and loses requests and responses. */
function startServer(choose: ReturnType<typeof chooseFrom>) {
  const [state, me, network] = [emptyState(), newUser("ada"), { isBad: true }];
  for (const id of CHATS) state.chats.set(id, { id, ownerId: "ada", title: id, updatedAt: 0, thread: {} } as Chat);
  state.users.set(me.id, me);
  me.pinnedChatIds = ["a"];
  const folders = [
    { id: "f", name: "f", chatIds: ["b", "c"] },
    { id: "g", name: "g", chatIds: ["d"] },
  ];
  me.folders = choose([[], folders, folders]);
  const wait = (times: readonly number[]) =>
    new Promise((resolve) => setTimeout(resolve, network.isBad ? choose(times) : 5));

  const handlers: Parameters<typeof serveRequests>[0] = {};
  const on: AddOperation = (method, url, respond) => {
    for (const chatId of CHATS) {
      handlers[`${method} ${url.replace("{chatId}", chatId)}`] = async ({ body }: SentRequest) => {
        const fault = network.isBad ? choose(["", "", "", "", "request lost", "response lost", "refused"]) : "";
        await wait([5, 500, 8000]);
        if (fault === "request lost") throw new TypeError("Network request failed");
        if (fault === "refused") return refusal(500);
        let response: Response;
        try {
          response = success(structuredClone(respond({ state, me, body, path: { chatId } } as never) ?? {}));
        } catch (failure) {
          response = refusal((failure as { status: number }).status);
        }
        await wait([5, 3000]);
        if (fault === "response lost") throw new TypeError("Network request failed");
        return response;
      };
    }
  };
  historyArea(on);
  foldersArea(on);
  serveRequests(handlers);
  return { state, me, network };
}

function useDrawer() {
  const { data: pinned = [] } = useQuery(useWithChanges(QO.PinnedChats));
  const { data: folders = [] } = useQuery(useWithChanges(QO.ChatFolders));
  const { data: { pages = [] } = {} } = useInfiniteQuery(useWithChanges(QOI.ChatHistory));
  return {
    pinned,
    folders,
    chats: pages.flatMap(({ history }) => history),
    chatActions: useChatActions(),
    folderActions: useFolderActions({ onDeleted: () => {}, onUnseenChats: () => {} }),
  };
}

/** What the user wants of a chat or folder, and the notice that says that it has failed. */
type Wish = { notice: string; noticesBefore: number; isFulfilled: () => boolean };

/** Makes random changes. Returns what the user wanted and neither got nor was told of. */
async function play(seed: number): Promise<string[]> {
  const choose = chooseFrom(seed);
  const { state, me, network } = startServer(choose);
  const client = new QueryClient({ defaultOptions: { queries: { retry: false } } });
  const wrapper = ({ children }: PropsWithChildren) => (
    <QueryClientProvider client={client}>{children}</QueryClientProvider>
  );
  network.isBad = false;
  const { result, unmount } = renderHook(useDrawer, { wrapper });
  await pass(100);
  network.isBad = true;

  const wishes = new Map<string, Wish>();
  const notices = () => jest.mocked(showAlert).mock.calls.map(([{ title }]) => title);
  const wish = (what: string, notice: string, isFulfilled: () => boolean) =>
    wishes.set(what, { notice, noticesBefore: notices().length, isFulfilled });
  /** Whether a chat that was deleted has another title or place no longer matters. */
  const forget = (chatId: string) => ["title", "pin", "place"].forEach((kind) => wishes.delete(`${kind} of ${chatId}`));
  const folderOf = (chatId: string) => me.folders.find(({ chatIds }) => chatIds.includes(chatId));

  const changes = [
    function rename({ id }: ChatHistoryItem, name: string) {
      result.current.chatActions.rename(id, name);
      wish(`title of ${id}`, "Could not rename this chat", () => state.chats.get(id)?.title === name);
    },
    function pin(chat: ChatHistoryItem) {
      const isPinned = result.current.pinned.some(({ id }) => id === chat.id);
      result.current.chatActions[isPinned ? "unpin" : "pin"](chat);
      const notice = isPinned ? "Could not unpin this chat" : "Could not pin this chat";
      wish(`pin of ${chat.id}`, notice, () => me.pinnedChatIds.includes(chat.id) !== isPinned);
    },
    function move(chat: ChatHistoryItem) {
      const to = choose([undefined, ...result.current.folders])?.id;
      result.current.folderActions.move({ chat, to });
      wish(`place of ${chat.id}`, "Could not move that chat", () => folderOf(chat.id)?.id === to);
    },
    function moveToNewFolder(chat: ChatHistoryItem, name: string) {
      result.current.folderActions.create(name, chat);
      wish(`place of ${chat.id}`, "Could not", () => folderOf(chat.id)?.name === name);
      wish(`folder ${name}`, "Could not create", () => me.folders.some((folder) => folder.name === name));
    },
    function remove({ id }: ChatHistoryItem) {
      result.current.chatActions.remove(id);
      forget(id);
      wish(`end of ${id}`, "Could not delete this chat", () => !state.chats.has(id));
    },
    function removeFolder() {
      const folder = choose(result.current.folders);
      if (!folder) return;
      result.current.folderActions.remove(folder);
      folder.chats?.forEach(({ id }) => forget(id));
      wishes.delete(`folder ${folder.name}`);
      wish(`end of ${folder.id}`, "Could not delete that folder", () => me.folders.every(({ id }) => id !== folder.id));
    },
  ];
  for (let step = 0; step < STEPS; step++) {
    const chat = choose(result.current.chats);
    if (chat) act(() => choose([...changes.slice(0, 4), ...changes])(chat, `new ${step}`));
    await pass(choose([1, 1, 30, 400, 2500, 12_000]));
  }
  await pass(60_000);
  network.isBad = false;
  await pass(60_000);
  act(() => void client.invalidateQueries());
  await pass(1000);

  const lost = [...wishes]
    .filter(([, { isFulfilled, notice, noticesBefore }]) => {
      const isTold = notices()
        .slice(noticesBefore)
        .some((title) => title.startsWith(notice));
      return !isFulfilled() && !isTold;
    })
    .map(([what]) => what);
  const shown = result.current.folders.map(({ id, chats = [] }) => [id, ...chats.map((chat) => chat.id)]);
  expect(shown).toEqual(me.folders.map(({ id, chatIds }) => [id, ...chatIds]));
  unmount();
  client.clear();
  return lost;
}

test("of many changes on a bad network, each is made or its failure is shown", async () => {
  jest.spyOn(logger, "error").mockImplementation(() => {});
  jest.useFakeTimers();
  const lost: Record<number, string[]> = {};
  for (let seed = FIRST; seed < FIRST + SEQUENCES; seed++) {
    const wishes = await play(seed);
    if (wishes.length > 0) lost[seed] = wishes;
    resetAccountStores();
  }
  expect(lost).toEqual({});
});
