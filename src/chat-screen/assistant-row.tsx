import { useSyncExternalStore } from "react";
import { View } from "react-native";

import { ImageAttachments } from "@/answer-content/images/image-attachments";
import { isZephalImageAttachment } from "@/api/attachments";
import type { StreamingStore } from "@/chat/live/streaming-store";
import { AssistantMessage } from "@/conversation/assistant-message";
import { Message } from "@/conversation/message";
import { isAnswering } from "@/chat/tree/message-tree";
import type { ThreadRow } from "@/conversation/rows/thread-rows";

type AssistantRowProps = Omit<ThreadRow, "key"> & { streamingStore: StreamingStore };

const noSubscription = () => () => {};

/** One row of an answer. While the answer is streamed, its rows show each part as it arrives. */
export function AssistantRow({ message, index, rowCount, streamingStore }: AssistantRowProps) {
  const isLive = isAnswering(message);
  const parts = useSyncExternalStore(
    isLive ? streamingStore.subscribe : noSubscription,
    isLive ? streamingStore.get : () => message.parts,
  );
  const images = index === 0 ? (message.attachments ?? []).filter(isZephalImageAttachment) : [];
  return (
    <Message continues={index < rowCount - 1}>
      {images.length > 0 && (
        <View className="pb-3">
          <ImageAttachments images={images} />
        </View>
      )}
      <AssistantMessage message={message} parts={parts} index={index} rowCount={rowCount} />
    </Message>
  );
}
