import type { ChatFolder, ChatHistoryItem } from "@/api/records";

type DrawerLists = {
  /** The loaded pages of all chats, the newest first. */
  history: readonly { history: readonly ChatHistoryItem[] }[];
  pinned: readonly ChatHistoryItem[];
  folders: readonly ChatFolder[];
};

/** The chats that the drawer shows nowhere else: neither pinned nor in a folder. */
export function recentChats({ history, pinned, folders }: DrawerLists): ChatHistoryItem[] {
  const elsewhere = new Set([...pinned, ...folders.flatMap(({ chats = [] }) => chats)].map(({ id }) => id));
  return history.flatMap((page) => page.history).filter(({ id }) => !elsewhere.has(id));
}
