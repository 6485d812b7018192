import type { ReactNode } from "react";
import { View } from "react-native";

import { ChatRefChip } from "@/conversation/chat-ref-chip";
import { useAttachmentStore } from "@/chat/staged/attachment-store";
import { FileAttachments } from "@/conversation/file-attachments";

/** The chat and the files that go with the next prompt, for the composer to show; undefined when there are none. */
export function useStagedItems(): ReactNode {
  const files = useAttachmentStore((staged) => staged.files);
  const chatRef = useAttachmentStore((staged) => staged.chatRef);
  const removeFile = useAttachmentStore((staged) => staged.removeFile);
  const setChatRef = useAttachmentStore((staged) => staged.setChatRef);
  if (files.length === 0 && !chatRef) return undefined;
  return (
    <View className="gap-2">
      {chatRef && <ChatRefChip chatRef={chatRef} onRemove={() => setChatRef(null)} />}
      <FileAttachments files={files} variant="composer" onRemove={removeFile} />
    </View>
  );
}
