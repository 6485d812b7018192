import Check from "lucide-react-native/icons/check";
import { View } from "react-native";

import { COMPOSER } from "@/chat/composer/composer-sizes";
import { Icon } from "@/design/text/icon";
import { useText } from "@/i18n";

import { ComposerCancelGlyph } from "../add-button";
import { ComposerButton } from "../composer-button";
import { cancelVoiceInput, stopVoiceInput } from "./voice-input";
import { VoiceComposerBody } from "./waveform";

/** Takes the place of the prompt and its buttons while the user dictates. */
export function VoiceRecordingRow() {
  const t = useText();
  return (
    <View
      className="absolute inset-0 flex-row items-center"
      style={{ paddingHorizontal: COMPOSER.paddingX, paddingVertical: COMPOSER.paddingY }}
    >
      <ComposerButton dims label={t("composer.cancelDictation")} onPress={cancelVoiceInput}>
        <ComposerCancelGlyph />
      </ComposerButton>
      <VoiceComposerBody />
      <ComposerButton dims label={t("composer.stopDictation")} className="bg-foreground" onPress={stopVoiceInput}>
        <Icon icon={Check} className="size-[22px] text-background" />
      </ComposerButton>
    </View>
  );
}
