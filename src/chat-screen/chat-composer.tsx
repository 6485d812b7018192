import { ComposerAttachmentSheet, ComposerSheetProvider, useComposerSheet } from "@/attachments/composer-sheet";
import { useStagedItems } from "@/chat/store/chat-provider";
import { ComposerAddButton } from "@/composer/add-button";
import { AttachmentStrip } from "@/composer/attachment-strip";
import { PromptInput } from "@/composer/prompt-input";

import { useStagedAccessory } from "./staged-items";

/** The composer with the sheet that grows out of its plus. */
export function ChatComposer() {
  return (
    <ComposerSheetProvider>
      <Composer />
      <ComposerAttachmentSheet />
    </ComposerSheetProvider>
  );
}

function Composer() {
  const { wrapper, strip, sheet } = useComposerSheet();
  const removeImage = useStagedItems((staged) => staged.remove);
  return (
    <PromptInput
      ref={wrapper}
      strip={
        <AttachmentStrip
          ref={strip}
          images={sheet.attachments}
          strip={sheet.strip}
          pendingIds={sheet.pendingIds}
          onRemove={removeImage}
        />
      }
      addButton={<ComposerAddButton />}
      accessory={useStagedAccessory()}
    />
  );
}
