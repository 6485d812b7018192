/*
 * Covers the composer's row during dictation with a cancel button, the waveform and a stop button.
 * The buttons call the voice input directly, so the row holds no dictation state: cancelling gives
 * back the earlier prompt, while stopping keeps what was heard.
 */
import Check from "lucide-react-native/icons/check";
import { useEffect, useRef } from "react";
import { View } from "react-native";

import { Icon } from "@/design/text/icon";
import { COMPOSER } from "@/design/theme/chat-sizes";
import { useText } from "@/i18n";
import { moveFocus } from "@/platform/interaction/move-focus";

import { ComposerCancelGlyph } from "../add-button";
import { ComposerButton } from "../composer-button";
import { cancelVoiceInput, stopVoiceInput } from "./voice-input";
import { VoiceComposerBody } from "./waveform";

/** Replaces the prompt and its buttons while the user dictates. */
export function VoiceRecordingRow() {
  const t = useText();
  const stop = useRef<View>(null);
  // Runs once after mounting, when the ref is filled. The row lies over the prompt, so the focus
  // moves to the button that finishes dictation.
  useEffect(() => moveFocus(stop.current), []);
  return (
    <View
      className="absolute inset-0 flex-row items-center"
      style={{ paddingHorizontal: COMPOSER.paddingX, paddingVertical: COMPOSER.paddingY }}
    >
      <ComposerButton dims label={t("composer.cancelDictation")} onPress={cancelVoiceInput}>
        <ComposerCancelGlyph />
      </ComposerButton>
      <VoiceComposerBody />
      <ComposerButton
        ref={stop}
        dims
        label={t("composer.stopDictation")}
        className="bg-foreground"
        onPress={stopVoiceInput}
      >
        <Icon icon={Check} className="size-[22px] text-background" />
      </ComposerButton>
    </View>
  );
}
