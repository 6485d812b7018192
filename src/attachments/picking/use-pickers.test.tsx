/*
 * Checks the pickers in two situations that depend on timing: photos recovered after the app was
 * ended, and a chat that fills up while a picker is open. The stored flag has to be written before
 * the module under test loads, because it is read at load. Each test mounts the hook inside its
 * own chat and looks at what was staged there.
 */
import { renderHook, waitFor } from "@testing-library/react-native";

import type { ChatAttachment } from "@/api/attachments";
import { createStagedItems } from "@/chat/staged/staged-items";
import { ChatProvider } from "@/chat/store/chat-provider";
import { createChatStore } from "@/chat/store/chat-store";
import { insertMessages } from "@/chat/test-support";
import { createTree, ROOT_ID } from "@/chat/tree/message-tree";
import type { ChatSession } from "@/chat/turn/chat-session";
import { showAlert } from "@/design/dialogs/show-alert";
import { photosPickedBeforeRestart, pickFiles, type PickedFile } from "@/platform/media/pickers";
import { accountStorage } from "@/utils/storage";

jest.mock("@/design/dialogs/show-alert", () => ({ showAlert: jest.fn() }));
jest.mock("@/platform/media/pickers", () => ({ pickFiles: jest.fn(), photosPickedBeforeRestart: jest.fn() }));

// The app was ended while its picker was open.
accountStorage.set("photo-picker", JSON.stringify({ state: { isOpen: true }, version: 1 }));
/**
 * Loaded here by a call, since an import would be hoisted above the line that stores the flag.
 */
const { usePickers } = jest.requireActual<typeof import("./use-pickers")>("./use-pickers");

function openChat() {
  const chat = { chatStore: createChatStore({ chatId: "a" }), staged: createStagedItems("a") } as ChatSession;
  const { result } = renderHook(usePickers, {
    wrapper: ({ children }) => <ChatProvider chat={chat}>{children}</ChatProvider>,
  });
  return { chat, pickers: result.current };
}

test("photos that were picked while Android had ended the app are added to the first chat, once", async () => {
  const photo = { name: "tide.jpg", size: 5, mimeType: "image/jpeg", uri: "file:///tide.jpg", width: 4, height: 3 };
  jest.mocked(photosPickedBeforeRestart).mockResolvedValue([photo]);
  // Two chats mount one after the other. The first clears the flag in its effect, so the second
  // finds nothing to recover.
  const first = openChat();
  openChat();
  // Recovery starts in an effect that nobody awaits, hence the wait.
  await waitFor(() => expect(first.chat.staged.getState().images).toMatchObject([{ fileName: "tide.jpg" }]));
  expect(photosPickedBeforeRestart).toHaveBeenCalledTimes(1);
  // The stored flag is cleared too, so a further start would not ask for the photos again.
  expect(accountStorage.getString("photo-picker")).toContain("false");
});

test("attachments of a chat that loads while the picker is open count too", async () => {
  const { chat, pickers } = openChat();
  let choose!: (files: PickedFile[]) => void;
  // The picker stays open until choose is called, which leaves time to fill the chat.
  jest.mocked(pickFiles).mockReturnValue(new Promise((resolve) => (choose = resolve)));
  const picked = pickers.openFiles();

  const attachments = Array.from({ length: 10 }, (_, index) => ({ id: `${index}`, type: "FILE" }) as ChatAttachment);
  const prompt = { id: "first", role: "user", status: "SUCCESS", attachments } as const;
  chat.chatStore.setState({ saved: insertMessages(createTree(), ROOT_ID, [prompt]) });
  choose([{ name: "notes.pdf", size: 1, mimeType: "application/pdf", uri: "file:///notes.pdf" }]);
  await picked;
  // The 10 loaded attachments and the 1 picked file make 11, so the batch is refused as a whole.
  expect(showAlert).toHaveBeenCalledWith({ title: "Chats can hold a maximum of 10 files." });
  expect(chat.staged.getState().files).toEqual([]);
});
