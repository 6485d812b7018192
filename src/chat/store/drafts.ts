import * as v from "valibot";

import { accountStore } from "@/utils/stores";

type DraftsState = {
  /** Composer texts by chat id. A chat that the server doesn't know yet has "new:" and its project (else "chat") before. */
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
    isUnsent: true,
    kept: { drafts: v.record(v.string(), v.fallback(v.string(), "")) },
  },
);

/**
 * Begins a new chat with the drafts of those that were left before the server knew them: nobody could find them again.
 * Those whose prompt is still on its way stay where they are. Gives the key of the new chat's own draft.
 */
export function adoptDrafts(chatId: string, isOnItsWay: (chatId: string) => boolean, projectId?: string): string {
  const key = `new:${projectId ?? "chat"}`;
  const newKey = `${key}/${chatId}`;
  const { drafts, setDraft } = useDrafts.getState();
  const left = Object.keys(drafts).filter(
    (other) => other === key || (other.startsWith(`${key}/`) && !isOnItsWay(other.slice(key.length + 1))),
  );
  for (const other of left) setDraft(other, "");
  setDraft(newKey, left.map((other) => drafts[other]).join("\n\n"));
  return newKey;
}
