import { accountStore } from "@/utils/stores";

type CurrentChat = {
  /** The chat on the chat screen. Undefined for a new chat until its first prompt is sent. */
  chatId?: string;
  setChatId: (chatId: string) => void;
  clearChatId: () => void;
};

export const useCurrentChat = accountStore<CurrentChat>()((set) => ({
  chatId: undefined,
  setChatId: (chatId) => set({ chatId }),
  clearChatId: () => set({ chatId: undefined }),
}));
