import { createStore } from "zustand/vanilla";

import { currentAccount } from "@/utils/stores";

import { getTextFromParts } from "../parts/message-part";
import { splitChatRefs } from "../refs/chat-refs";
import { joinThread, learn, unsaved, type Exchange, type Said } from "../tree/exchanges";
import { createTree, type MessageTree, type ThreadMessage } from "../tree/message-tree";
import { useDrafts } from "./drafts";
import { keepExchanges, recallExchanges } from "./waiting-prompts";

const ERROR_SHOWN_MS = 6000;

export type PromptEdit = {
  messageId: string;
  /** Missing until the text has been changed. */
  text?: string;
};

export type ChatState = {
  /** What is shown of all that was said. */
  messages: ThreadMessage[];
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

  change: (change: (said: Said) => Said) => void;
  /** Takes in what the service has stored. */
  takeIn: (saved: MessageTree) => void;
  /** Changes a message of this device. */
  updateMessage: (id: string, update: (message: ThreadMessage) => ThreadMessage) => void;
  setEditing: (editing: PromptEdit | null) => void;
  setInput: (text: string) => void;
  setGenerating: (isGenerating: boolean) => void;
  setError: (error: unknown) => void;
  markStored: () => void;
  /** Keeps nothing more of the chat on the device, whatever becomes of its turn. */
  forget: () => void;
} & Said;

export type ChatStoreOptions = {
  chatId: string;
  /** What the service has stored, once that is known. */
  saved?: MessageTree;
  /** Where the words of a chat are kept that the service doesn't know yet. */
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
  let clearError: ReturnType<typeof setTimeout> | undefined;
  let isForgotten = false;

  return createStore<ChatState>()((set, get) => {
    /** Nobody could find a new chat again, so its prompts come back as the text of the next one. */
    function keepInput() {
      if (currentAccount() !== owner || isForgotten) return;
      const { isStored, input, own } = get();
      const { setDraft } = useDrafts.getState();
      if (isStored || newChatKey === undefined) return setDraft(chatId, input);
      const prompts = own.map(({ prompt }) => splitChatRefs(getTextFromParts(prompt.parts)).text);
      setDraft(newChatKey, [...prompts, input].filter(Boolean).join("\n\n"));
    }
    function keepOwn() {
      if (!get().isStored) return keepInput();
      if (currentAccount() === owner && !isForgotten) keepExchanges(chatId, unsaved(get()));
    }
    function show({ saved, own }: Said, isThreadLoading = get().isThreadLoading) {
      const messages = isThreadLoading ? [] : keepSame(get().messages, joinThread({ saved, own }));
      set({ saved, own, messages, isThreadLoading });
      keepOwn();
    }

    const isStored = newChatKey === undefined;
    const said: Said = { saved: createTree(), own: isStored ? recallExchanges(chatId) : [] };
    const known = saved ? learn(said, saved) : said;
    const isThreadLoading = isStored && !saved;
    return {
      ...known,
      messages: isThreadLoading ? [] : joinThread(known),
      editing: null,
      isThreadLoading,
      input: useDrafts.getState().drafts[newChatKey ?? chatId] ?? "",
      isGenerating: false,
      error: null,
      isStored,

      change: (change) => show(change(get())),
      takeIn: (loaded) => {
        if (loaded !== get().saved) show(learn(get(), loaded), false);
      },
      updateMessage: (id, update) => {
        const { saved, own } = get();
        const updated = (message: ThreadMessage) => (message.id === id ? update(message) : message);
        const isIn = ({ prompt, answer }: Exchange) => prompt.id === id || answer.id === id;
        const change = (exchange: Exchange) =>
          isIn(exchange)
            ? { ...exchange, prompt: updated(exchange.prompt), answer: updated(exchange.answer) }
            : exchange;
        if (own.some(isIn)) show({ saved, own: own.map(change) });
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
        if (newChatKey !== undefined && currentAccount() === owner) useDrafts.getState().setDraft(newChatKey, "");
        set({ isStored: true });
        keepInput();
        keepOwn();
      },
      forget: () => {
        isForgotten = true;
        if (newChatKey !== undefined) useDrafts.getState().setDraft(newChatKey, "");
      },
    };
  });
}

export type ChatStore = ReturnType<typeof createChatStore>;
