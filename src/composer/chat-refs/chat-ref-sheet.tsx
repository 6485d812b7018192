import { focusComposer } from "@/chat/composer/composer-focus";
import { endsWithMention, withoutMention, type ChatRef } from "@/chat/refs/chat-refs";
import { useChatInput, useChatProjectId, useChatSession, useSetChatInput } from "@/chat/store/chat-provider";
import { BottomSheet } from "@/design/dialogs/bottom-sheet";
import { useText } from "@/i18n";
import { afterInteractions } from "@/platform/interaction/after-interactions";
import { hapticSelect } from "@/utils/haptics";

import { ChatRefPicker } from "./chat-ref-picker";

/** Opens when the prompt ends with an "@", to choose a chat to refer to. */
export function ChatRefSheet() {
  const t = useText();
  const { staged } = useChatSession();
  const input = useChatInput();
  const setInput = useSetChatInput();
  const isInProject = useChatProjectId() !== undefined;

  function close() {
    setInput(withoutMention(input));
    // The composer can't take the focus while the sheet is still open.
    afterInteractions(focusComposer);
  }

  function pick(chatRef: ChatRef) {
    hapticSelect();
    staged.getState().setChatRef(chatRef);
    close();
  }

  return (
    <BottomSheet
      isOpen={!isInProject && endsWithMention(input)}
      onClose={close}
      size="half"
      label={t("chat.refSheet.title")}
    >
      <ChatRefPicker onPick={pick} />
    </BottomSheet>
  );
}
