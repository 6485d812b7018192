/*
 * Checks that the limit is applied to the chat as it is when the picker closes, not when it
 * opened. The test holds the picker open with an unresolved promise, fills the chat meanwhile, and
 * then lets the user's choice arrive.
 */
import { renderHook } from "@testing-library/react-native";

import type { ChatAttachment } from "@/api/attachments";
import { createStagedItems } from "@/chat/staged/staged-items";
import { ChatProvider } from "@/chat/store/chat-provider";
import { createChatStore } from "@/chat/store/chat-store";
import { createTree, insertMessages, ROOT_ID } from "@/chat/tree/message-tree";
import type { ChatSession } from "@/chat/turn/chat-session";
import { showAlert } from "@/platform/alert";
import { pickFiles, type PickedFile } from "@/platform/pickers";

import { useAttachmentPicker } from "./use-attachment-picker";

jest.mock("@/platform/app-check", () => ({ getAppCheckToken: async () => null }));
jest.mock("@/api/session/auth-service", () => ({ authService: { currentUser() {}, getIdToken() {} } }));
jest.mock("@/platform/alert", () => ({ showAlert: jest.fn() }));
jest.mock("@/platform/pickers", () => ({ pickFiles: jest.fn() }));

test("what loads of the chat while the picker is open takes its places too", async () => {
  const chat = { chatStore: createChatStore({ chatId: "a" }), staged: createStagedItems("a") } as ChatSession;
  const { result } = renderHook(useAttachmentPicker, {
    wrapper: ({ children }) => <ChatProvider chat={chat}>{children}</ChatProvider>,
  });
  // The exclamation mark is sound because a promise runs its executor at once, so choose is set
  // before it is called.
  let choose!: (files: PickedFile[]) => void;
  jest.mocked(pickFiles).mockReturnValue(new Promise((resolve) => (choose = resolve)));
  // Not awaited yet, since the picker resolves only when choose is called below.
  const picked = result.current.openFiles();

  // Ten attachments fill the chat, so the one picked file would be the eleventh.
  const attachments = Array.from({ length: 10 }, (_, index) => ({ id: `${index}`, type: "FILE" }) as ChatAttachment);
  const prompt = { id: "first", role: "user", status: "SUCCESS", attachments } as const;
  chat.chatStore.setState({ tree: insertMessages(createTree(), ROOT_ID, [prompt]) });
  choose([{ name: "notes.pdf", size: 1, mimeType: "application/pdf", uri: "file:///notes.pdf" }]);
  // Once this settles the notice has been shown and staging was skipped, so both can be checked
  // without waiting.
  await picked;
  expect(showAlert).toHaveBeenCalledWith({ title: "Chats can hold a maximum of 10 files." });
  expect(chat.staged.getState().files).toEqual([]);
});
