import type { Craft } from "@/chat/parts/message-part";
import { accountStore } from "@/utils/stores";

export type OpenCraft = {
  chatId: string;
  messageId: string;
  /** Its place among the crafts of the message, from 0. */
  index: number;
  craft: Craft;
  /** It is still being written. False if its answer has ended and left it unfinished. */
  isStreaming: boolean;
};

/** What the craft screen shows: the craft whose card was pressed last. The card updates it as it grows. */
export const useOpenCraft = accountStore<{ open: OpenCraft | null }>()(() => ({ open: null }));
