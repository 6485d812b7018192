import { create } from "zustand";

type MessageEdit = {
  /** The message that the text belongs to. */
  messageId: string | null;
  text: string;
  write: (messageId: string, text: string) => void;
  drop: () => void;
};

/** The text of a prompt that is being edited. Its row may leave the screen and come back. */
export const useMessageEdit = create<MessageEdit>()((set) => ({
  messageId: null,
  text: "",
  write: (messageId, text) => set({ messageId, text }),
  drop: () => set({ messageId: null, text: "" }),
}));
