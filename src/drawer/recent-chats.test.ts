import { recentChats } from "./recent-chats";

const chats = (ids: string) => [...ids].map((id) => ({ id, title: id, updatedAt: 0 }));

test.each([
  { name: "shows pinned chats and those in folders nowhere else", history: ["abc", "de"], shown: "ce", isStuck: false },
  { name: "is stuck when the newest page adds no row", history: ["abc", "ad"], shown: "c", isStuck: true },
  { name: "is not stuck before the first page", history: [], shown: "", isStuck: false },
])("the list of recent chats $name", ({ history, shown, isStuck }) => {
  const folders = [
    { id: "1", name: "Full", chats: chats("bd") },
    { id: "2", name: "Empty" },
  ];
  const { recents, ...rest } = recentChats({ history: history.map(chats), pinned: chats("a"), folders });
  expect([recents.map(({ id }) => id).join(""), rest.isStuck]).toEqual([shown, isStuck]);
});
