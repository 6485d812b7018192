import { useSyncExternalStore } from "react";

import type { StreamingStore } from "@/chat/live/streaming-store";
import { AssistantMessage } from "@/conversation/assistant-message";
import { Message } from "@/conversation/message";
import { isAnswering, type ThreadRow } from "@/conversation/thread-rows";

interface AssistantRowProps extends Omit<ThreadRow, "key"> {
  streamingStore: StreamingStore;
}

const followNothing = () => () => {};

/** One row of an answer. Only the rows of the one under way follow what arrives. */
export function AssistantRow({ message, row, rowCount, streamingStore }: AssistantRowProps) {
  const isLive = isAnswering(message);
  const parts = useSyncExternalStore(
    isLive ? streamingStore.subscribe : followNothing,
    isLive ? streamingStore.get : () => message.parts,
  );
  return (
    <Message from="assistant" continues={row < rowCount - 1}>
      <AssistantMessage message={message} parts={parts} row={row} rowCount={rowCount} />
    </Message>
  );
}
