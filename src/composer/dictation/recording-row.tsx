import Check from "lucide-react-native/icons/check";
import type { ReactNode } from "react";
import { Pressable, View } from "react-native";

import { useSetChatInput } from "@/chat/store/chat-provider";
import { useComposerColors } from "@/design/theme/composer-colors";
import { useText } from "@/i18n";

import { ComposerCancelGlyph } from "../add-glyph";
import { BUTTON, CARD_PADDING } from "../composer-geometry";
import { cancelVoiceInput, stopVoiceInput } from "./voice-input";
import { VoiceComposerBody } from "./waveform";

type RowButtonProps = { label: string; color?: string; onPress: () => void; children: ReactNode };

function RowButton({ label, color, onPress, children }: RowButtonProps) {
  return (
    <Pressable
      className="items-center justify-center rounded-full active:opacity-70"
      style={{ width: BUTTON, height: BUTTON, backgroundColor: color }}
      role="button"
      aria-label={label}
      hitSlop={4}
      onPress={onPress}
    >
      {children}
    </Pressable>
  );
}

/** Takes the place of the prompt and its buttons while the user dictates. */
export function VoiceRecordingRow() {
  const t = useText();
  const colors = useComposerColors();
  const setInput = useSetChatInput();
  return (
    <View
      className="absolute inset-0 flex-row items-center"
      style={{ paddingHorizontal: CARD_PADDING.x, paddingVertical: CARD_PADDING.y }}
    >
      <RowButton label={t("composer.cancelDictation")} onPress={() => cancelVoiceInput(setInput)}>
        <ComposerCancelGlyph color={colors.iconContent} strokeWidth={colors.iconStroke} />
      </RowButton>
      <VoiceComposerBody />
      <RowButton label={t("composer.stopDictation")} color={colors.action} onPress={stopVoiceInput}>
        <Check size={22} color={colors.actionContent} />
      </RowButton>
    </View>
  );
}
