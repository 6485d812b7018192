import * as v from "valibot";

import { accountStore } from "@/utils/stores";

type DraftsState = {
  /** Composer texts by chat id, and those of new chats as `newChatKey` names them. */
  drafts: Record<string, string>;
  /** Keeps a text; the empty text removes it. */
  setDraft: (key: string, text: string) => void;
};

/** Unsent texts of the signed-in account, kept across restarts. */
export const useDrafts = accountStore<DraftsState>()(
  (set) => ({
    drafts: {},
    setDraft: (key, text) =>
      set(({ drafts: { [key]: _replaced, ...others } }) => ({ drafts: text ? { ...others, [key]: text } : others })),
  }),
  {
    name: "drafts",
    kept: { drafts: v.record(v.string(), v.fallback(v.string(), "")) },
  },
);

const newChatsKey = (projectId?: string) => `new:${projectId ?? "chat"}`;

/** Where the words of a chat are kept that the service doesn't know yet. */
export const newChatKey = (chatId: string, projectId?: string) => `${newChatsKey(projectId)}/${chatId}`;

/**
 * Gives the next new chat the words of those that were left before the service knew them: nobody could find them again.
 * Words that are still on their way stay where they are.
 */
export function takeOverWords(projectId: string | undefined, isOnItsWay: (chatId: string) => boolean): string {
  const key = newChatsKey(projectId);
  const { drafts, setDraft } = useDrafts.getState();
  const left = Object.keys(drafts).filter(
    (other) => other === key || (other.startsWith(`${key}/`) && !isOnItsWay(other.slice(key.length + 1))),
  );
  for (const other of left) setDraft(other, "");
  return left.map((other) => drafts[other]).join("\n\n");
}
