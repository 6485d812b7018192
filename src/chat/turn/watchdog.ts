import { onlineManager } from "@tanstack/react-query";

import type { ChatSession } from "./chat-session";
import { loadThread } from "./refresh-chat";

const SILENCE_MS = 60_000;

/**
 * A connection can break without an error. So if nothing arrives for a while, this looks up the chat on the server. The
 * turn ends if the whole answer is there, or not even the prompt. Otherwise it goes on, because the answer may only be
 * waiting for the user's consent to a video.
 */
export function startWatchdog(chat: ChatSession, answerId: string, onEnd: (outcome: "whole" | "lost") => void) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isReceived = false;
  let isStopped = false;
  async function lookUp() {
    const thread = onlineManager.isOnline() ? await loadThread(chat) : undefined;
    const exchange = chat.chatStore.getState().local.find(({ answer }) => answer.id === answerId);
    if (isStopped) return;
    if (thread?.[answerId]?.usage) onEnd("whole");
    else if (isReceived || thread?.[exchange?.prompt.id ?? ""]) wait();
    else onEnd("lost");
  }
  function wait() {
    clearTimeout(timer);
    if (!isStopped) timer = setTimeout(() => void lookUp(), SILENCE_MS);
  }
  wait();
  return {
    /** Call it when something arrives. Then the server also has the prompt. */
    reset: () => {
      isReceived = true;
      wait();
    },
    stop: () => {
      isStopped = true;
      clearTimeout(timer);
    },
  };
}
