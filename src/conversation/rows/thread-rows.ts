import { isAnswering, type ThreadMessage } from "@/chat/tree/message-tree";

import { segmentParts } from "./segment-parts";

/** One item of the message list. A long answer has several, so that only those near the screen are drawn. */
export type ThreadRow = {
  /** The message's id; from its second row on followed by the row's index. */
  key: string;
  message: ThreadMessage;
  /** The row's index among those of the message. */
  index: number;
  rowCount: number;
};

/** The parts of an answer that is being generated are not in its message yet, so the caller counts their rows. */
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
