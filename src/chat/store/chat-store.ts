import { createStore } from "zustand/vanilla";

import type { ChatAttachment } from "@/api/attachments";
import { ownValue } from "@/utils/own-value";
import { currentAccount } from "@/utils/stores";

import { joinThread, type Conversation, type Exchange } from "../tree/conversation";
import { mergeSaved } from "../tree/merge-saved";
import { createTree, isAnswering, type MessageTree, type ThreadMessage } from "../tree/message-tree";
import { useDrafts } from "./drafts";
import { toNewChat, storeNewChat, loadNewChat, type NewChatSource } from "./new-chats";
import { storeUnsaved, loadUnsaved } from "./unsaved-exchanges";

export type PromptEdit = {
  messageId: string;
  /** Undefined until the user changes the text. */
  text?: string;
  /** The remaining attachments. Undefined until the user removes one. */
  attachments?: ChatAttachment[];
};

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
  /** Whether the server has the chat. */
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
  markSaved: () => void;
  /** For a deleted chat: removes what the device has stored of it. A turn that still runs stores nothing any more. */
  forget: () => void;
} & Conversation;

export type ChatStoreOptions = {
  chatId: string;
  /** The server's copy of the chat, if it is loaded. */
  saved?: MessageTree;
  /** Only for a chat that the server doesn't have yet. */
  newChat?: NewChatSource;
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

/** The state of one chat. */
export function createChatStore({ chatId, saved, newChat }: ChatStoreOptions) {
  const owner = currentAccount();
  let isForgotten = false;

  return createStore<ChatState>()((set, get) => {
    function persist() {
      if (currentAccount() !== owner || isForgotten) return;
      const chat = get();
      if (newChat && !chat.isSaved) return storeNewChat(chatId, toNewChat(chat, newChat));
      useDrafts.getState().setDraft(chatId, chat.input);
      storeUnsaved(chatId, chat);
    }
    function show(conversation: Conversation, isThreadLoading = get().isThreadLoading) {
      const { saved, local, withdrawn } = conversation;
      const messages = isThreadLoading ? [] : reuseUnchanged(get().messages, joinThread(conversation));
      set({ saved, local, withdrawn, messages, isThreadLoading });
      persist();
    }

    const isSaved = newChat === undefined;
    const newChatDraft = loadNewChat(chatId);
    const unsaved = isSaved ? loadUnsaved(chatId) : { local: [], withdrawn: newChatDraft?.sent ?? [] };
    const localState = { saved: createTree(), ...unsaved };
    const initial = saved ? mergeSaved(localState, saved) : localState;
    const isThreadLoading = isSaved && !saved;
    return {
      ...initial,
      messages: isThreadLoading ? [] : joinThread(initial),
      editing: null,
      isThreadLoading,
      input: (isSaved ? ownValue(useDrafts.getState().drafts, chatId) : newChatDraft?.text) ?? "",
      error: null,
      isSaved,

      persist,
      change: (change) => show(change(get())),
      mergeSaved: (loaded) => {
        if (loaded === get().saved) return;
        if (loaded.size > 1) get().markSaved();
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
      setEditing: (editing) => set({ editing }),
      setInput: (input) => {
        if (input === get().input) return;
        set({ input, error: null });
        persist();
      },
      setError: (error) => set({ error }),
      markSaved: () => {
        if (get().isSaved) return;
        set({ isSaved: true });
        if (currentAccount() === owner) storeNewChat(chatId, undefined);
        persist();
      },
      forget: () => {
        isForgotten = true;
        storeNewChat(chatId, undefined);
      },
    };
  });
}

/** Whether an answer is being generated. It is always the last message. */
export function isGenerating({ messages }: Pick<ChatState, "messages">): boolean {
  const last = messages.at(-1);
  return last !== undefined && isAnswering(last);
}

export type ChatStore = ReturnType<typeof createChatStore>;
