import { createStore } from "zustand/vanilla";

import { currentAccount } from "@/utils/stores";

import { attachmentsOf, createStagedItems, type StagedItemsStore } from "../staged/staged-items";
import { isInChain, joinThread, type Conversation, type Exchange } from "../tree/conversation";
import { mergeSaved } from "../tree/merge-saved";
import { createTree, isAnswering, type MessageTree, type ThreadMessage } from "../tree/message-tree";
import { loadDraft, storeDraft, type PromptEdit } from "./drafts";
import { storeUnsaved, loadUnsaved } from "./unsaved-exchanges";

export type ChatState = {
  /** The messages as they are shown. */
  messages: ThreadMessage[];
  /** The sent prompt that is being edited. Stored here, because its row is unmounted while it is off screen. */
  editing: PromptEdit | null;
  isThreadLoading: boolean;
  /** The composer's text. */
  input: string;
  /** The failure that the composer shows until the user dismisses it or types. */
  error: unknown;
  /** Whether the server has the chat. It does for good once it has returned messages of it or answered a prompt. */
  isSaved: boolean;

  /** Stores on the device what the server doesn't have, such as the composer's text. */
  persist: () => void;
  change: (change: (conversation: Conversation) => Conversation) => void;
  /** Merges the server's copy of the chat. */
  mergeSaved: (saved: MessageTree) => void;
  /** Changes a message of an exchange in `local`. */
  updateMessage: (id: string, update: (message: ThreadMessage) => ThreadMessage) => void;
  setEditing: (editing: PromptEdit | null) => void;
  setInput: (text: string) => void;
  setError: (error: unknown) => void;
  /** For a chat that was deleted or opened anew: its turn may still run, but must not store anything any more. */
  stopStoring: () => void;
} & Conversation;

export type ChatStoreOptions = {
  chatId: string;
  /** What is staged in the composer, which is stored with its text. */
  staged?: StagedItemsStore;
  /** The server's copy of the chat, if it is loaded. */
  saved?: MessageTree;
  /** Only for a chat that the server doesn't have yet. */
  newChat?: { projectId?: string };
};

/** Reuses the objects of messages that haven't changed, so that their rows aren't rendered again. */
function reuseUnchanged(before: readonly ThreadMessage[], thread: ThreadMessage[]): ThreadMessage[] {
  const byId = new Map(before.map((message) => [message.id, message]));
  return thread.map((message) => {
    const previous = byId.get(message.id);
    return previous && isSameMessage(previous, message) ? previous : message;
  });
}

/** Messages of the server's tree also have `childrenId`, which no view reads. */
function isSameMessage(one: ThreadMessage, other: ThreadMessage): boolean {
  if (one === other) return true;
  const fields = Object.keys({ ...one, ...other }) as (keyof ThreadMessage)[];
  return fields.every((field) => one[field] === other[field] || (field as string) === "childrenId");
}

/** Another device may replace a prompt that is being edited. What was typed then goes on in the composer. */
function withoutLostEdit(chat: ChatState): ChatState {
  const { editing, input, messages, isThreadLoading } = chat;
  if (!editing || isThreadLoading || messages.some(({ id }) => id === editing.messageId)) return chat;
  return { ...chat, editing: null, input: [input, editing.text].filter(Boolean).join("\n\n") };
}

/** The state of one chat. */
export function createChatStore({ chatId, staged = createStagedItems(chatId), saved, newChat }: ChatStoreOptions) {
  const owner = currentAccount();
  let mayStore = true;

  return createStore<ChatState>()((set, get) => {
    function persist() {
      if (currentAccount() !== owner || !mayStore) return;
      const { input: text, editing, local, withdrawn, isSaved } = get();
      const { chatRef, ...items } = staged.getState();
      const attachments = attachmentsOf(items);
      const isEmpty = !text && !editing && !chatRef && attachments.length === 0 && (isSaved || local.length === 0);
      const draft = { text, attachments, chatRef: chatRef ?? undefined, editing: editing ?? undefined };
      storeDraft(chatId, isEmpty ? undefined : { ...draft, newChat: isSaved ? undefined : newChat });
      storeUnsaved(chatId, { local, withdrawn });
    }
    function show(conversation: Conversation, isThreadLoading = get().isThreadLoading) {
      const { saved, local, withdrawn } = conversation;
      const messages = isThreadLoading ? [] : reuseUnchanged(get().messages, joinThread(conversation));
      const isSaved = get().isSaved || local.some(isInChain);
      set(withoutLostEdit({ ...get(), saved, local, withdrawn, messages, isThreadLoading, isSaved }));
      persist();
    }

    const isSaved = newChat === undefined;
    const draft = loadDraft(chatId);
    const localState = { saved: createTree(), ...loadUnsaved(chatId) };
    const initial = saved ? mergeSaved(localState, saved) : localState;
    const isThreadLoading = isSaved && !saved;
    return withoutLostEdit({
      ...initial,
      messages: isThreadLoading ? [] : joinThread(initial),
      editing: draft?.editing ?? null,
      isThreadLoading,
      input: draft?.text ?? "",
      error: null,
      isSaved,

      persist,
      change: (change) => show(change(get())),
      mergeSaved: (loaded) => {
        if (loaded === get().saved) return;
        if (loaded.size > 1) set({ isSaved: true });
        show(mergeSaved(get(), loaded), false);
      },
      updateMessage: (id, update) => {
        const { saved, local, withdrawn } = get();
        const updated = (message: ThreadMessage) => (message.id === id ? update(message) : message);
        const isIn = ({ prompt, answer }: Exchange) => prompt.id === id || answer.id === id;
        const change = (exchange: Exchange) =>
          isIn(exchange)
            ? { ...exchange, prompt: updated(exchange.prompt), answer: updated(exchange.answer) }
            : exchange;
        if (local.some(isIn)) show({ saved, local: local.map(change), withdrawn });
      },
      setEditing: (editing) => {
        set({ editing });
        persist();
      },
      setInput: (input) => {
        if (input === get().input) return;
        set({ input, error: null });
        persist();
      },
      setError: (error) => set({ error }),
      stopStoring: () => {
        mayStore = false;
      },
    });
  });
}

/** Whether an answer is being generated. It is always the last message. */
export function isGenerating({ messages }: Pick<ChatState, "messages">): boolean {
  const last = messages.at(-1);
  return last !== undefined && isAnswering(last);
}

export type ChatStore = ReturnType<typeof createChatStore>;
