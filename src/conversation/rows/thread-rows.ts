import { isAnswering, type ThreadMessage } from "@/chat/tree/message-tree";

import { segmentParts } from "./segment-parts";

/** One item of the conversation's list. A long answer is several, so that only those near the screen are drawn. */
export type ThreadRow = {
  /** The message's id, for later rows with their number. */
  key: string;
  message: ThreadMessage;
  /** Its place among the rows of the message, from 0. */
  index: number;
  rowCount: number;
};

/** The parts of an answer that is under way are not in its message yet, so their rows are counted elsewhere. */
function countRows(message: ThreadMessage, answeringRows: number): number {
  if (message.role !== "assistant") return 1;
  return isAnswering(message) ? answeringRows : segmentParts(message.parts).starts.length;
}

export function toThreadRows(messages: readonly ThreadMessage[], answeringRows = 1): ThreadRow[] {
  return messages.flatMap((message) => {
    const rowCount = countRows(message, answeringRows);
    return Array.from({ length: rowCount }, (_, index) => ({
      key: index === 0 ? message.id : `${message.id}:${index}`,
      message,
      index,
      rowCount,
    }));
  });
}
