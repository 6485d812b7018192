/*
 * Holds the chat settings, all on at first, with the functions that change them; the three values
 * are kept, each checked as a boolean.
 */
import * as v from "valibot";

import { deviceStore } from "./stores";

type ChatPreferences = {
  /** Follow new responses as they stream in. */
  autoScroll: boolean;
  haptics: boolean;
  /** Jump to the bottom when a message is sent. */
  scrollOnSend: boolean;
  setAutoScroll: (value: boolean) => void;
  setHaptics: (value: boolean) => void;
  setScrollOnSend: (value: boolean) => void;
};

export const useChatPreferences = deviceStore<ChatPreferences>()(
  (set) => ({
    autoScroll: true,
    haptics: true,
    scrollOnSend: true,
    setAutoScroll: (autoScroll) => set({ autoScroll }),
    setHaptics: (haptics) => set({ haptics }),
    // Switching this off takes auto-scroll with it in one update. Switching it on leaves
    // auto-scroll alone, so that stays off until it is set itself.
    setScrollOnSend: (scrollOnSend) => set(scrollOnSend ? { scrollOnSend } : { scrollOnSend, autoScroll: false }),
  }),
  {
    name: "chat-preferences",
    kept: { autoScroll: v.boolean(), haptics: v.boolean(), scrollOnSend: v.boolean() },
  },
);
