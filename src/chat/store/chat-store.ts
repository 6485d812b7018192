import { createStore } from "zustand/vanilla";

import {
  buildThread,
  createTree,
  insertMessages,
  updateNode,
  type MessageNode,
  type MessageTree,
  type NewMessage,
  type ThreadMessage,
} from "../tree/message-tree";
import { useDrafts } from "./drafts";

const ERROR_SHOWN_MS = 6000;

const doNothing = () => {};

export type ChatState = {
  chatId: string;
  projectId?: string;
  /** The visible branch of the tree. */
  messages: ThreadMessage[];
  tree: MessageTree;
  /** The prompt that is being edited inline. */
  editingId: string | null;
  isThreadLoading: boolean;
  /** The composer's text. */
  input: string;
  isGenerating: boolean;
  /** A failure that the composer shows for a while. */
  error: unknown;

  sendHandler: () => void;
  stopHandler: () => void;
  regenerateHandler: (message: ThreadMessage) => void;
  editHandler: (message: ThreadMessage, text: string) => void;

  /** These four reach whatever the open chat screen installed last. */
  onSend: () => void;
  stop: () => void;
  regenerate: (message: ThreadMessage) => void;
  submitEdit: (message: ThreadMessage, text: string) => void;

  appendMessages: (parentId: string, messages: NewMessage[]) => void;
  hydrate: (tree: MessageTree) => void;
  updateMessage: (id: string, update: (node: MessageNode) => MessageNode) => void;
  setEditingId: (id: string | null) => void;
  setInput: (text: string) => void;
  setGenerating: (isGenerating: boolean) => void;
  setThreadLoading: (isThreadLoading: boolean) => void;
  setError: (error: unknown) => void;
  setSendHandler: (handler: () => void) => void;
  setStopHandler: (handler: () => void) => void;
  setRegenerateHandler: (handler: (message: ThreadMessage) => void) => void;
  setEditHandler: (handler: (message: ThreadMessage, text: string) => void) => void;
};

export type ChatStoreOptions = {
  chatId: string;
  projectId?: string;
  tree?: MessageTree;
  isThreadLoading?: boolean;
  /** Where the text of a chat without messages is kept. */
  draftKey?: string;
};

/** The state of one chat. It belongs to its screen and, while an answer is under way, to that turn. */
export function createChatStore({
  chatId,
  projectId,
  tree = createTree(),
  isThreadLoading = false,
  draftKey = chatId,
}: ChatStoreOptions) {
  let clearError: ReturnType<typeof setTimeout> | undefined;

  return createStore<ChatState>()((set, get) => {
    const showTree = (next: MessageTree) => set({ tree: next, messages: buildThread(next) });
    return {
      chatId,
      projectId,
      messages: buildThread(tree),
      tree,
      editingId: null,
      isThreadLoading,
      input: useDrafts.getState().drafts[draftKey] ?? "",
      isGenerating: false,
      error: null,

      sendHandler: doNothing,
      stopHandler: doNothing,
      regenerateHandler: doNothing,
      editHandler: doNothing,
      onSend: () => get().sendHandler(),
      stop: () => get().stopHandler(),
      regenerate: (message) => get().regenerateHandler(message),
      submitEdit: (message, text) => get().editHandler(message, text),

      appendMessages: (parentId, messages) => showTree(insertMessages(get().tree, parentId, messages)),
      hydrate: showTree,
      updateMessage: (id, update) => {
        const next = updateNode(get().tree, id, update);
        if (next !== get().tree) showTree(next);
      },
      setEditingId: (editingId) => set({ editingId }),
      setInput: (text) => {
        const { input, messages } = get();
        if (text === input) return;
        useDrafts.getState().setDraft(messages.length > 0 ? chatId : draftKey, text);
        set({ input: text });
      },
      setGenerating: (isGenerating) => set({ isGenerating }),
      setThreadLoading: (next) => set({ isThreadLoading: next }),
      setError: (error) => {
        clearTimeout(clearError);
        set({ error });
        if (error === null) return;
        clearError = setTimeout(() => {
          if (get().error === error) set({ error: null });
        }, ERROR_SHOWN_MS);
      },
      setSendHandler: (sendHandler) => set({ sendHandler }),
      setStopHandler: (stopHandler) => set({ stopHandler }),
      setRegenerateHandler: (regenerateHandler) => set({ regenerateHandler }),
      setEditHandler: (editHandler) => set({ editHandler }),
    };
  });
}

export type ChatStore = ReturnType<typeof createChatStore>;
