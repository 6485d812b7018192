import type { TextModel } from "@/api/models";
import type { MediaModel } from "@/models/media-models";
import type { ModelFace } from "@/models/model-icon";
import { MAGIC_MODEL } from "@/models/magic";

/** Who answers, as the add button shows it for a moment. */
export type AnsweringFace = {
  key: string;
  lead: ModelFace;
  trail?: MediaModel;
};

/** None while it isn't known who answers. */
export function answeringFace(
  isMagic: boolean | undefined,
  model: TextModel | undefined,
  trail: MediaModel | undefined,
): AnsweringFace | null {
  const lead: (ModelFace & { id: string }) | undefined = isMagic ? { id: MAGIC_MODEL.id } : model;
  if (isMagic === undefined || !lead) return null;
  return { key: trail ? `${lead.id}+${trail.id}` : lead.id, lead, trail };
}

/** Right after the app's start the choice still settles. */
const QUIET_MS = 700;

/** What has been shown since the app started, in whichever chat. */
export function createFaceMemory() {
  let startedAt = 0;
  let greetedChatId: string | undefined;
  let announced: { key?: string; models?: readonly TextModel[] } = {};
  return {
    start(now: number) {
      startedAt ||= now;
    },
    /** Whether the chat is still to be greeted; asking takes it. */
    claimGreeting(chatId: string): boolean {
      const isNew = chatId !== greetedChatId;
      greetedChatId = chatId;
      return isNew;
    },
    /** Whether somebody else answers now because the user chose so, and not because another list arrived. */
    announce(key: string | undefined, models: readonly TextModel[], now: number): boolean {
      const before = announced;
      announced = { key, models };
      const isAnother = key !== undefined && before.key !== undefined && key !== before.key;
      return isAnother && now - startedAt >= QUIET_MS && before.models === models;
    },
  };
}
