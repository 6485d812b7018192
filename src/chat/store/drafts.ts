import * as v from "valibot";

import { ownValue } from "@/utils/own-value";
import { accountStore } from "@/utils/stores";

type DraftsState = {
  /** Composer texts by chat id. */
  drafts: Record<string, string>;
  /** Keeps a text; the empty text removes it. */
  setDraft: (chatId: string, text: string) => void;
};

/** Unsent texts of the chats that the server knows, kept across restarts. */
export const useDrafts = accountStore<DraftsState>()(
  (set) => ({
    drafts: {},
    setDraft: (chatId, text) =>
      set((state) => {
        const { [chatId]: _before, ...others } = state.drafts;
        if (text === (ownValue(state.drafts, chatId) ?? "")) return state;
        return { drafts: text ? { ...others, [chatId]: text } : others };
      }),
  }),
  {
    name: "drafts",
    isUnsent: true,
    kept: { drafts: v.record(v.string(), v.fallback(v.string(), "")) },
  },
);
