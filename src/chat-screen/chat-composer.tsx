import type { ReactNode } from "react";
import { View } from "react-native";

import { AttachmentPanel } from "@/attachments/attachment-panel";
import { AttachmentPanelProvider, useAttachmentPanel } from "@/attachments/panel-provider";
import { useStagedItems } from "@/chat/store/chat-provider";
import { ComposerAddButton } from "@/composer/add-button";
import { AttachmentStrip } from "@/composer/attachment-strip";
import { PromptInput } from "@/composer/prompt-input";
import { ChatRefChip } from "@/conversation/chat-ref-chip";
import { FileAttachments } from "@/conversation/file-attachments";

/** The composer with its attachment panel. */
export function ChatComposer() {
  return (
    <AttachmentPanelProvider>
      <Composer />
      <AttachmentPanel />
    </AttachmentPanelProvider>
  );
}

function Composer() {
  const { wrapper, strip, opening, flight } = useAttachmentPanel();
  const images = useStagedItems((staged) => staged.images);
  const remove = useStagedItems((staged) => staged.remove);
  return (
    <PromptInput
      ref={wrapper}
      strip={
        <AttachmentStrip ref={strip} images={images} opening={opening} flyingId={flight.photo?.id} onRemove={remove} />
      }
      addButton={<ComposerAddButton />}
      accessory={useStagedAccessory()}
    />
  );
}

/** The chat and the files that go with the next prompt, for the composer to show; undefined when there are none. */
function useStagedAccessory(): ReactNode {
  const files = useStagedItems((staged) => staged.files);
  const chatRef = useStagedItems((staged) => staged.chatRef);
  const remove = useStagedItems((staged) => staged.remove);
  const setChatRef = useStagedItems((staged) => staged.setChatRef);
  if (files.length === 0 && !chatRef) return undefined;
  return (
    <View className="gap-2">
      {chatRef && <ChatRefChip chatRef={chatRef} onRemove={() => setChatRef(null)} />}
      <FileAttachments files={files} variant="composer" onRemove={remove} />
    </View>
  );
}
