import type { ReactNode } from "react";
import { View } from "react-native";

import { ChatRefChip } from "@/conversation/chat-ref-chip";
import { useStagedItems } from "@/chat/store/chat-provider";
import { FileAttachments } from "@/conversation/file-attachments";

/** The chat and the files that go with the next prompt, for the composer to show; undefined when there are none. */
export function useStagedAccessory(): ReactNode {
  const files = useStagedItems((staged) => staged.files);
  const chatRef = useStagedItems((staged) => staged.chatRef);
  const removeFile = useStagedItems((staged) => staged.remove);
  const setChatRef = useStagedItems((staged) => staged.setChatRef);
  if (files.length === 0 && !chatRef) return undefined;
  return (
    <View className="gap-2">
      {chatRef && <ChatRefChip chatRef={chatRef} onRemove={() => setChatRef(null)} />}
      <FileAttachments files={files} variant="composer" onRemove={removeFile} />
    </View>
  );
}
