import * as v from "valibot";

import { ownValue } from "@/utils/own-value";
import { accountStore } from "@/utils/stores";

type DraftsState = {
  /** Composer texts by chat id. */
  drafts: Record<string, string>;
  /** An empty text removes the draft. */
  setDraft: (chatId: string, text: string) => void;
};

/** The composer's unsent text in each chat that the server has. Kept when the app is restarted. */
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
