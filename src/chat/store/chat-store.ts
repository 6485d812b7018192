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

export type PromptEdit = {
  messageId: string;
  /** Missing until the text has been changed. */
  text?: string;
};

export type ChatState = {
  chatId: string;
  projectId?: string;
  /** The visible branch of the tree. */
  messages: ThreadMessage[];
  tree: MessageTree;
  /** The prompt that is being edited in its place. Its row may leave the screen and come back. */
  editing: PromptEdit | null;
  isThreadLoading: boolean;
  /** The composer's text. */
  input: string;
  isGenerating: boolean;
  /** A failure that the composer shows for a while. */
  error: unknown;

  appendMessages: (parentId: string, messages: NewMessage[]) => void;
  hydrate: (tree: MessageTree) => void;
  updateMessage: (id: string, update: (node: MessageNode) => MessageNode) => void;
  setEditing: (editing: PromptEdit | null) => void;
  setInput: (text: string) => void;
  setGenerating: (isGenerating: boolean) => void;
  setThreadLoading: (isThreadLoading: boolean) => void;
  setError: (error: unknown) => void;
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
      editing: null,
      isThreadLoading,
      input: useDrafts.getState().drafts[draftKey] ?? "",
      isGenerating: false,
      error: null,

      appendMessages: (parentId, messages) => showTree(insertMessages(get().tree, parentId, messages)),
      hydrate: showTree,
      updateMessage: (id, update) => {
        const next = updateNode(get().tree, id, update);
        if (next !== get().tree) showTree(next);
      },
      setEditing: (editing) => set({ editing }),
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
    };
  });
}

export type ChatStore = ReturnType<typeof createChatStore>;
