import { createStore } from "zustand/vanilla";

import { currentAccount } from "@/utils/stores";

import { getTextFromParts } from "../parts/message-part";
import { splitChatRefs } from "../refs/chat-refs";
import { joinThread, type Conversation, type Exchange } from "../tree/conversation";
import { mergeSaved } from "../tree/merge-saved";
import { createTree, isAnswering, type MessageTree, type ThreadMessage } from "../tree/message-tree";
import { useDrafts } from "./drafts";
import { keepUnsaved, NOTHING_UNSAVED, recallUnsaved } from "./unsaved-exchanges";

export type PromptEdit = {
  messageId: string;
  /** Missing until the text has been changed. */
  text?: string;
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
  /** Where the draft is kept of a chat that the server doesn't know yet. */
  newChatKey?: string;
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
export function createChatStore({ chatId, saved, newChatKey }: ChatStoreOptions) {
  const owner = currentAccount();
  let isForgotten = false;

  return createStore<ChatState>()((set, get) => {
    /** Nobody could find a new chat again, so its prompts come back as the text of the next one. */
    function keepDraft() {
      if (currentAccount() !== owner || isForgotten) return;
      const { isStored, input, local } = get();
      const { setDraft } = useDrafts.getState();
      if (isStored || newChatKey === undefined) return setDraft(chatId, input);
      const prompts = local.map(({ prompt }) => splitChatRefs(getTextFromParts(prompt.parts)).text);
      setDraft(newChatKey, [...prompts, input].filter(Boolean).join("\n\n"));
    }
    function keepLocal() {
      if (!get().isStored) return keepDraft();
      if (currentAccount() === owner && !isForgotten) keepUnsaved(chatId, get());
    }
    function show(conversation: Conversation, isThreadLoading = get().isThreadLoading) {
      const { saved, local, withdrawn } = conversation;
      const messages = isThreadLoading ? [] : keepSame(get().messages, joinThread(conversation));
      set({ saved, local, withdrawn, messages, isThreadLoading });
      keepLocal();
    }

    const isStored = newChatKey === undefined;
    const kept = { saved: createTree(), ...(isStored ? recallUnsaved(chatId) : NOTHING_UNSAVED) };
    const known = saved ? mergeSaved(kept, saved) : kept;
    const isThreadLoading = isStored && !saved;
    return {
      ...known,
      messages: isThreadLoading ? [] : joinThread(known),
      editing: null,
      isThreadLoading,
      input: useDrafts.getState().drafts[newChatKey ?? chatId] ?? "",
      error: null,
      isStored,

      change: (change) => show(change(get())),
      mergeSaved: (loaded) => {
        if (loaded !== get().saved) show(mergeSaved(get(), loaded), false);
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
        keepDraft();
      },
      setError: (error) => set({ error }),
      markStored: () => {
        if (get().isStored) return;
        if (newChatKey !== undefined && currentAccount() === owner) useDrafts.getState().setDraft(newChatKey, "");
        set({ isStored: true });
        keepDraft();
        keepLocal();
      },
      forget: () => {
        isForgotten = true;
        if (newChatKey !== undefined) useDrafts.getState().setDraft(newChatKey, "");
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
