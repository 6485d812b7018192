import type { Craft } from "@/chat/parts/message-part";
import { accountStore } from "@/utils/stores";

export type OpenCraft = {
  chatId: string;
  messageId: string;
  /** Its place among the crafts of the message, from 0. */
  index: number;
  craft: Craft;
  /** It is still being written. One that its answer left unfinished isn't. */
  isGrowing: boolean;
};

/** What the craft screen shows: the craft whose card was pressed last. Its card tells it how the craft grows. */
export const useOpenCraft = accountStore<{ open: OpenCraft | null }>()(() => ({ open: null }));
