import type { ChatFolder, ChatHistoryItem } from "@/api/records";

type DrawerLists = {
  /** The loaded pages of all chats, the newest first. */
  history: readonly (readonly ChatHistoryItem[])[];
  pinned: readonly ChatHistoryItem[];
  folders: readonly ChatFolder[];
};

/** The chats that the drawer shows nowhere else: neither pinned nor in a folder. */
export function recentChats({ history, pinned, folders }: DrawerLists) {
  const elsewhere = new Set([...pinned, ...folders.flatMap(({ chats = [] }) => chats)].map(({ id }) => id));
  const pages = history.map((page) => page.filter(({ id }) => !elsewhere.has(id)));
  return {
    recents: pages.flat(),
    /** The newest page gave the list no row, so no scrolling will ask for the next one. */
    isStuck: pages.at(-1)?.length === 0,
  };
}
