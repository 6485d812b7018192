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
  /** Missing until the text has been changed. */
  text?: string;
  /** Those that stay; missing until one has been removed. */
  attachments?: ChatAttachment[];
};

export type ChatState = {
  /** The messages as they are shown. */
  messages: ThreadMessage[];
  /** The prompt that is being edited in its place. Its row may leave the screen and come back. */
  editing: PromptEdit | null;
  isThreadLoading: boolean;
  /** The composer's text. */
  input: string;
  /** A failure that the composer shows until it is dismissed or something else is typed. */
  error: unknown;
  /** Whether the server knows the chat, so that it can be found again. */
  isStored: boolean;

  /** Keeps on the device what the server doesn't have. Nobody else could find it again. */
  keep: () => void;
  change: (change: (conversation: Conversation) => Conversation) => void;
  /** Takes in what the server has. */
  mergeSaved: (saved: MessageTree) => void;
  /** Changes a message of this device. */
  updateMessage: (id: string, update: (message: ThreadMessage) => ThreadMessage) => void;
  setEditing: (editing: PromptEdit | null) => void;
  setInput: (text: string) => void;
  setError: (error: unknown) => void;
  markStored: () => void;
  /** Keeps nothing more of the chat on the device, whatever becomes of its turn. */
  forget: () => void;
} & Conversation;

export type ChatStoreOptions = {
  chatId: string;
  /** What the server has, once that is known. */
  saved?: MessageTree;
  /** Only of a chat that the server doesn't know yet. */
  newChat?: NewChatSource;
};

/** What hasn't changed stays the same value, so that its row isn't drawn again. */
function keepSame(before: readonly ThreadMessage[], thread: ThreadMessage[]): ThreadMessage[] {
  const known = new Map(before.map((message) => [message.id, message]));
  return thread.map((message) => {
    const twin = known.get(message.id);
    return twin && isSameMessage(twin, message) ? twin : message;
  });
}

function isSameMessage(one: ThreadMessage, other: ThreadMessage): boolean {
  if (one === other) return true;
  const fields = Object.keys({ ...one, ...other }) as (keyof ThreadMessage)[];
  return fields.every((field) => one[field] === other[field] || (field as string) === "childrenId");
}

/** The state of one chat. It belongs to its screen and, while an answer is under way, to that turn. */
export function createChatStore({ chatId, saved, newChat }: ChatStoreOptions) {
  const owner = currentAccount();
  let isForgotten = false;

  return createStore<ChatState>()((set, get) => {
    function keep() {
      if (currentAccount() !== owner || isForgotten) return;
      const chat = get();
      if (newChat && !chat.isStored) return storeNewChat(chatId, toNewChat(chat, newChat));
      useDrafts.getState().setDraft(chatId, chat.input);
      storeUnsaved(chatId, chat);
    }
    function show(conversation: Conversation, isThreadLoading = get().isThreadLoading) {
      const { saved, local, withdrawn } = conversation;
      const messages = isThreadLoading ? [] : keepSame(get().messages, joinThread(conversation));
      set({ saved, local, withdrawn, messages, isThreadLoading });
      keep();
    }

    const isStored = newChat === undefined;
    const left = loadNewChat(chatId);
    const unsaved = isStored ? loadUnsaved(chatId) : { local: [], withdrawn: left?.sent ?? [] };
    const kept = { saved: createTree(), ...unsaved };
    const known = saved ? mergeSaved(kept, saved) : kept;
    const isThreadLoading = isStored && !saved;
    return {
      ...known,
      messages: isThreadLoading ? [] : joinThread(known),
      editing: null,
      isThreadLoading,
      input: (isStored ? ownValue(useDrafts.getState().drafts, chatId) : left?.text) ?? "",
      error: null,
      isStored,

      keep,
      change: (change) => show(change(get())),
      mergeSaved: (loaded) => {
        if (loaded === get().saved) return;
        if (loaded.size > 1) get().markStored();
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
        keep();
      },
      setError: (error) => set({ error }),
      markStored: () => {
        if (get().isStored) return;
        set({ isStored: true });
        if (currentAccount() === owner) storeNewChat(chatId, undefined);
        keep();
      },
      forget: () => {
        isForgotten = true;
        storeNewChat(chatId, undefined);
      },
    };
  });
}

/** Whether an answer of the chat is under way: it is always the last. */
export function isGenerating({ messages }: Pick<ChatState, "messages">): boolean {
  const last = messages.at(-1);
  return last !== undefined && isAnswering(last);
}

export type ChatStore = ReturnType<typeof createChatStore>;
