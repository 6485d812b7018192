import * as v from "valibot";

import { accountStore } from "@/utils/stores";

type DraftsState = {
  /** Composer texts by chat id, or by "new:" and the project (else "chat") for a chat without messages. */
  drafts: Record<string, string>;
  /** Keeps a text; the empty text removes it. */
  setDraft: (key: string, text: string) => void;
};

export const newChatDraftKey = (projectId?: string) => `new:${projectId ?? "chat"}`;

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
