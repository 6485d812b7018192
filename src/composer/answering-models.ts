import type { TextModel } from "@/api/models";
import type { MediaModel } from "@/models/media-models";
import type { ModelIconSource } from "@/models/model-icon";
import { MAGIC_MODEL } from "@/models/magic";

/** The models that answer the next prompt. The add button shows their icons for a moment. */
export type AnsweringModels = {
  /** Tells one choice from another. */
  key: string;
  /** Writes the text. */
  lead: ModelIconSource;
  /** Makes images or videos. */
  trail?: MediaModel;
};

/** Null until the settings and models are loaded. */
export function answeringModels(
  isMagic: boolean | undefined,
  model: TextModel | undefined,
  trail: MediaModel | undefined,
): AnsweringModels | null {
  const lead: (ModelIconSource & { id: string }) | undefined = isMagic ? { id: MAGIC_MODEL.id } : model;
  if (isMagic === undefined || !lead) return null;
  return { key: trail ? `${lead.id}+${trail.id}` : lead.id, lead, trail };
}

/** Right after the app's start the choice changes because settings arrive, not because the user has changed it. */
const STARTUP_MS = 700;

/** Remembers what the add button has shown since the app started, in all chats. */
export function trackShownModels() {
  let startedAt = 0;
  let latestChatId: string | undefined;
  let latest: { key?: string; models?: readonly TextModel[] } = {};
  return {
    start(now: number) {
      startedAt ||= now;
    },
    /** Whether the models have not been shown in this chat yet. True only once for each chat. */
    claimNewChat(chatId: string): boolean {
      const isNew = chatId !== latestChatId;
      latestChatId = chatId;
      return isNew;
    },
    /** Whether the user has chosen another model since the last call, and not the server another list of models. */
    isNewChoice(key: string | undefined, models: readonly TextModel[], now: number): boolean {
      const before = latest;
      latest = { key, models };
      const isAnother = key !== undefined && before.key !== undefined && key !== before.key;
      return isAnother && now - startedAt >= STARTUP_MS && before.models === models;
    },
  };
}
