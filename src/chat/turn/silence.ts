import { loadThread } from "./catch-up";
import type { ChatSession } from "./chat-session";

const SILENCE_MS = 60_000;

/**
 * A connection can die without a sign of it. An answer may also wait for a question to the user, so the turn ends only
 * when the service turns out to have all of the answer.
 */
export function watchSilence(chat: ChatSession, answerId: string, onWhole: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isOver = false;
  async function lookUp() {
    const thread = await loadThread(chat);
    if (isOver) return;
    if (thread?.[answerId]?.usage) onWhole();
    else interrupt();
  }
  function interrupt() {
    clearTimeout(timer);
    if (!isOver) timer = setTimeout(() => void lookUp(), SILENCE_MS);
  }
  interrupt();
  return {
    /** Something was heard. */
    interrupt,
    end: () => {
      isOver = true;
      clearTimeout(timer);
    },
  };
}
