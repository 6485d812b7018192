import type { TextInput } from "react-native";

import { UserFacingError } from "@/api/errors";
import { useChatInput, useChatSession, useSetChatInput, useStagedItems } from "@/chat/store/chat-provider";
import { t } from "@/i18n";
import { placeCursor } from "@/platform/interaction/place-cursor";

import { dismissVoiceError, endVoiceInput, isDictating, useVoiceInput } from "./dictation/voice-input";
import { cutToLimit } from "./prompt-limit";

/** The composer's text, and how to change and send it. */
export function usePrompt() {
  const input = useChatInput();
  const setInput = useSetChatInput();
  const chat = useChatSession();
  const hasStaged = useStagedItems(({ images, files }) => images.length + files.length > 0);
  return {
    input,
    canSend: hasStaged || input.trim() !== "",
    type(text: string, field: TextInput | null) {
      // The hidden field may still have the focus, but the end of the dictation would replace what is typed there.
      if (isDictating(useVoiceInput.getState())) return;
      endVoiceInput();
      dismissVoiceError();
      const cut = cutToLimit(input, text);
      setInput(cut.text);
      if (cut.cursor === undefined) return;
      placeCursor(field, cut.cursor);
      chat.chatStore.getState().setError(new UserFacingError(t("errors.tooLong")));
    },
    send() {
      endVoiceInput();
      chat.send();
    },
  };
}
