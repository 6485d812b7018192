import { createStore } from "zustand/vanilla";

import { currentAccount } from "@/utils/stores";

import { splitChatRefs } from "../refs/chat-refs";
import { mergeTrees } from "../tree/merge-trees";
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
import { findWaitingPrompts, keepWaitingPrompts, recallWaitingPrompts } from "./waiting-prompts";

const ERROR_SHOWN_MS = 6000;

export type PromptEdit = {
  messageId: string;
  /** Missing until the text has been changed. */
  text?: string;
};

export type ChatState = {
  /** What is shown of the tree. */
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
  /** Whether the service knows the chat, so that it can be found again. */
  isStored: boolean;

  appendMessages: (parentId: string, messages: NewMessage[]) => void;
  /** Takes in what the service has stored. Nothing that is shown goes by it. */
  hydrate: (stored: MessageTree) => void;
  changeTree: (change: (tree: MessageTree) => MessageTree) => void;
  updateMessage: (id: string, update: (node: MessageNode) => MessageNode) => void;
  setEditing: (editing: PromptEdit | null) => void;
  setInput: (text: string) => void;
  setGenerating: (isGenerating: boolean) => void;
  setError: (error: unknown) => void;
  markStored: () => void;
};

export type ChatStoreOptions = {
  chatId: string;
  /** What the service has stored, once that is known. */
  tree?: MessageTree;
  /** Where the text of a chat is kept that the service doesn't know yet. */
  newChatDraftKey?: string;
};

/** The state of one chat. It belongs to its screen and, while an answer is under way, to that turn. */
export function createChatStore({ chatId, tree: stored, newChatDraftKey }: ChatStoreOptions) {
  const owner = currentAccount();
  let clearError: ReturnType<typeof setTimeout> | undefined;
  let lastStored = stored;

  return createStore<ChatState>()((set, get) => {
    const { setDraft } = useDrafts.getState();

    function keepInput() {
      const { isStored, input, tree } = get();
      if (currentAccount() !== owner) return;
      if (isStored || newChatDraftKey === undefined) return setDraft(chatId, input);
      // Nobody could find this chat again, so its prompts come back as the text of the next one.
      const prompts = findWaitingPrompts(tree).map(({ content }) => splitChatRefs(content).text);
      setDraft(newChatDraftKey, [...prompts, input].filter(Boolean).join("\n\n"));
    }
    function showTree(tree: MessageTree) {
      set({ tree, messages: get().isThreadLoading ? [] : buildThread(tree) });
      if (!get().isStored) keepInput();
      else if (currentAccount() === owner) keepWaitingPrompts(chatId, findWaitingPrompts(tree));
    }

    const isStored = newChatDraftKey === undefined;
    const waiting = recallWaitingPrompts(chatId);
    const tree = isStored ? (stored ? mergeTrees(stored, waiting) : waiting) : (stored ?? createTree());
    const isThreadLoading = isStored && !stored;
    return {
      messages: isThreadLoading ? [] : buildThread(tree),
      tree,
      editing: null,
      isThreadLoading,
      input: useDrafts.getState().drafts[newChatDraftKey ?? chatId] ?? "",
      isGenerating: false,
      error: null,
      isStored,

      appendMessages: (parentId, messages) => showTree(insertMessages(get().tree, parentId, messages)),
      hydrate: (loaded) => {
        if (loaded === lastStored) return;
        lastStored = loaded;
        set({ isThreadLoading: false });
        showTree(mergeTrees(loaded, get().tree));
      },
      changeTree: (change) => showTree(change(get().tree)),
      updateMessage: (id, update) => {
        const next = updateNode(get().tree, id, update);
        if (next !== get().tree) showTree(next);
      },
      setEditing: (editing) => set({ editing }),
      setInput: (input) => {
        if (input === get().input) return;
        set({ input });
        keepInput();
      },
      setGenerating: (isGenerating) => set({ isGenerating }),
      setError: (error) => {
        clearTimeout(clearError);
        set({ error });
        if (error === null) return;
        clearError = setTimeout(() => {
          if (get().error === error) set({ error: null });
        }, ERROR_SHOWN_MS);
      },
      markStored: () => {
        if (get().isStored) return;
        if (newChatDraftKey !== undefined && currentAccount() === owner) setDraft(newChatDraftKey, "");
        set({ isStored: true });
        keepInput();
        showTree(get().tree);
      },
    };
  });
}

export type ChatStore = ReturnType<typeof createChatStore>;
