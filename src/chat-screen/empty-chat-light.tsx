import { useStore } from "zustand";

import type { ChatSession } from "@/chat/turn/chat-session";
import { ComposerGlow, GLOW_HANDOFF_MS } from "@/composer/glow/composer-glow";
import { FirstPromptBloom } from "@/composer/glow/first-prompt-bloom";

/** The glow at the composer of an empty chat, and the light above its first prompt. */
export function EmptyChatLight({ glow }: Pick<ChatSession, "glow">) {
  const { seq, sustain } = useStore(glow);
  return (
    <>
      <ComposerGlow />
      <FirstPromptBloom delay={GLOW_HANDOFF_MS} seq={seq} sustain={sustain} />
    </>
  );
}
