import { recentChats } from "./recent-chats";

const chats = (ids: string) => [...ids].map((id) => ({ id, title: id, updatedAt: 0 }));

test("pinned chats and those in folders are not among the recent ones", () => {
  const folders = [
    { id: "1", name: "Full", chats: chats("bd") },
    { id: "2", name: "Empty" },
  ];
  const history = ["abc", "de"].map((ids) => ({ history: chats(ids) }));
  expect(recentChats({ history, pinned: chats("a"), folders }).map(({ id }) => id)).toEqual(["c", "e"]);
});
