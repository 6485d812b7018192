/*
 * Shows a single notice for two sources of errors, the chat and the dictation, with the chat's
 * error first. Dismissing it clears both.
 */
import { describeError } from "@/api/errors";
import { useChatError, useChatSession } from "@/chat/store/chat-provider";
import { useText } from "@/i18n";
import { openAppSettings } from "@/platform/links/app-settings";

import { ComposerNotice } from "./composer-notice";
import { useVoiceError, useVoiceRemedy } from "./dictation/use-voice-input";
import { dismissVoiceError } from "./dictation/voice-input";

/** Says what went wrong with the prompt or its dictation, until the user types on. */
export function ComposerError() {
  const t = useText();
  const { chatStore } = useChatSession();
  const chatError = useChatError();
  const voiceError = useVoiceError();
  const error = chatError === null ? voiceError : describeError(chatError);
  const voiceRemedy = useVoiceRemedy();
  // Ends in `undefined` and not in `false`, because the notice draws its second line for any
  // `action` other than `undefined`.
  const openSettings = (chatError === null && voiceRemedy === "settings" && openAppSettings) || undefined;
  if (error === null) return null;
  return (
    <ComposerNotice
      title={error}
      tone="critical"
      isLive
      action={openSettings && t("attachments.openSettings")}
      onPress={openSettings}
      onDismiss={() => {
        // Both are cleared, or a voice error hidden behind the chat's would appear next.
        chatStore.getState().setError(null);
        dismissVoiceError();
      }}
    />
  );
}
