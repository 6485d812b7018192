import { accountStore } from "@/utils/stores";

type CurrentChat = {
  /** The chat that the chat screen shows: a stored one at once, a new one after its first prompt. */
  chatId?: string;
  setChatId: (chatId: string) => void;
  clearChatId: () => void;
};

export const useCurrentChat = accountStore<CurrentChat>()((set) => ({
  chatId: undefined,
  setChatId: (chatId) => set({ chatId }),
  clearChatId: () => set({ chatId: undefined }),
}));
