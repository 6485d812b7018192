import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { useEffect } from "react";

import { refusal, serveRequests, success } from "@/api/test-support";
import { useCurrentChat } from "@/chat/store/current-chat";
import { loadDraft, storeDraft } from "@/chat/store/drafts";
import { findAnsweringChat } from "@/chat/turn/answering";
import { showAlert } from "@/design/dialogs/show-alert";
import { logger } from "@/utils/logger";

import { useDrawerListActions } from "./list-actions";

jest.mock("@/design/dialogs/show-alert", () => ({ showAlert: jest.fn() }));
jest.mock("@/platform/device/random-uuid", () => ({ randomUUID: () => "new-folder" }));
jest.mock("@/chat/turn/answering", () => ({ findAnsweringChat: jest.fn() }));

const CHAT = { id: "rome", title: "Trip to Rome", updatedAt: 0 };
const FOLDER = { id: "trips", name: "Trips", chats: [CHAT] };
const AT = { x: 0, y: 0 };

const leaveChat = jest.fn();
let menus: ReturnType<typeof useDrawerListActions>;
function Overlays() {
  const actions = useDrawerListActions({ onDeleteCurrentChat: leaveChat });
  useEffect(() => {
    menus = actions;
  });
  return actions.overlays;
}

const notices = () => jest.mocked(showAlert).mock.calls.map(([{ title }]) => title);

const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
async function press(name: string) {
  fireEvent.press(screen.getByRole("button", { name }));
  await pass(500);
}

async function open({ isRefused = false } = {}) {
  const respond = () => (isRefused ? refusal(500) : success({ tree: [FOLDER] }));
  const { sent } = serveRequests({
    "POST /v1/user/folders/list-folder-tree": () => success({ tree: [FOLDER, { id: "work", name: "Work" }] }),
    "POST /v1/user/folders/create-folder": respond,
    "POST /v1/user/folders/update-folder-tree": respond,
    "POST /v1/user/folders/delete-folder-tree": respond,
    "DELETE /v1/user/history/rome": respond,
  });
  render(
    <QueryClientProvider client={new QueryClient()}>
      <Overlays />
    </QueryClientProvider>,
  );
  await pass(10);
  return () => sent.filter(({ path }) => !path.endsWith("list-folder-tree")).map(({ method, body }) => body ?? method);
}

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(logger, "error").mockImplementation(() => {});
  useCurrentChat.getState().setChatId("rome");
});
afterEach(() => {
  leaveChat.mockClear();
  jest.mocked(showAlert).mockClear();
});

test.each([
  { name: "with the same name sends nothing", text: " Trip to Rome ", sent: [] },
  { name: "with blanks sends nothing", text: "  ", sent: [] },
  {
    name: "sends the name without blanks around it",
    text: " Rome ",
    sent: [{ action: "rename-chat", itemIds: ["rome"], type: "chats", updatedName: "Rome" }],
  },
])("renaming a chat $name", async ({ text, sent }) => {
  const requests = await open();
  act(() => menus.openChatMenu({ chat: CHAT, isPinned: false, ...AT }));
  await press("Rename");
  fireEvent.changeText(screen.getByLabelText("Rename chat"), text);
  await press("Rename");
  expect(requests()).toEqual(sent);
});

test("a chat moves from its folder into a new one", async () => {
  const requests = await open();
  act(() => menus.openChatMenu({ chat: CHAT, folderId: "trips", isPinned: false, ...AT }));
  await press("Move to folder");
  expect(screen.getAllByRole("button").map((row) => row.props.accessibilityLabel)).toEqual([
    "Close menu",
    "Remove from folder",
    "Work",
    "New folder…",
  ]);
  await press("New folder…");
  fireEvent.changeText(screen.getByLabelText("New folder"), "Italy");
  await press("Create");
  expect(requests()).toEqual([
    { folderId: "new-folder", name: "Italy", type: "chats" },
    {
      action: "move-to-folder",
      itemIds: ["rome"],
      moveFromFolderId: "trips",
      moveToFolderId: "new-folder",
      type: "chats",
    },
  ]);
});

test("deleting the open chat leaves it at once, and stops its answer", async () => {
  const controller = new AbortController();
  jest.mocked(findAnsweringChat).mockReturnValueOnce({ controller } as never);
  await open({ isRefused: true });
  act(() => menus.openChatMenu({ chat: CHAT, isPinned: false, ...AT }));
  await press("Delete");
  fireEvent.press(screen.getByRole("button", { name: "Delete" }));
  expect(leaveChat).toHaveBeenCalledTimes(1);
  expect(controller.signal.aborted).toBe(true);
  await pass(500);
  expect(notices()).toEqual(["Could not delete this chat"]);
});

test.each([
  { name: "is left and forgotten once the folder is gone", isRefused: false, leaves: 1, draft: undefined },
  { name: "stays and answers on when the folder stays", isRefused: true, leaves: 0, draft: "And Naples?" },
])("the open chat of a deleted folder $name", async ({ isRefused, leaves, draft }) => {
  storeDraft("rome", { text: "And Naples?", attachments: [] });
  const controller = new AbortController();
  jest.mocked(findAnsweringChat).mockImplementation((id) => (id === "rome" ? ({ controller } as never) : undefined));
  await open({ isRefused });
  act(() => menus.openFolderMenu({ ...FOLDER, ...AT }));
  await press("Delete");
  fireEvent.press(screen.getByRole("button", { name: "Delete" }));
  expect(leaveChat).not.toHaveBeenCalled();
  expect(controller.signal.aborted).toBe(false);
  await pass(500);
  expect(controller.signal.aborted).toBe(!isRefused);
  expect(leaveChat).toHaveBeenCalledTimes(leaves);
  expect(loadDraft("rome")?.text).toBe(draft);
  expect(notices()).toEqual(isRefused ? ["Could not delete that folder"] : []);
});
