import { onlineManager } from "@tanstack/react-query";

import type { ChatSession } from "./chat-session";
import { loadThread } from "./refresh-chat";

const SILENCE_MS = 60_000;

/**
 * A connection can die without a sign of it. The turn ends when the server turns out to have all of the answer, or not
 * even the prompt. In between it goes on: an answer may wait for a question to the user.
 */
export function watchSilence(chat: ChatSession, answerId: string, onEnd: (outcome: "whole" | "lost") => void) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isReceived = false;
  let isOver = false;
  async function lookUp() {
    const thread = onlineManager.isOnline() ? await loadThread(chat) : undefined;
    const exchange = chat.chatStore.getState().local.find(({ answer }) => answer.id === answerId);
    if (isOver) return;
    if (thread?.[answerId]?.usage) onEnd("whole");
    else if (isReceived || thread?.[exchange?.prompt.id ?? ""]) wait();
    else onEnd("lost");
  }
  function wait() {
    clearTimeout(timer);
    if (!isOver) timer = setTimeout(() => void lookUp(), SILENCE_MS);
  }
  wait();
  return {
    /** Something was heard, so the server has the prompt. */
    interrupt: () => {
      isReceived = true;
      wait();
    },
    end: () => {
      isOver = true;
      clearTimeout(timer);
    },
  };
}
