import Maximize2 from "lucide-react-native/icons/maximize-2";
import Mic from "lucide-react-native/icons/mic";
import type { ReactNode } from "react";
import { View } from "react-native";

import { useChatInput, useComposerLayout } from "@/chat/store/chat-provider";
import { useComposerColors } from "@/design/theme/composer-colors";
import { useText } from "@/i18n";
import { keepFocus } from "@/platform/keep-focus";
import { useOutOfReach } from "@/platform/out-of-reach";

import { ComposerButton } from "./composer-button";
import { BUTTON, BUTTON_GAP, CARD_PADDING, widthOfButtons } from "./composer-geometry";
import { VoiceRecordingRow } from "./dictation/recording-row";
import { useIsDictating } from "./dictation/use-voice-input";
import { startVoiceInput } from "./dictation/voice-input";
import { PromptField } from "./prompt-field";
import { ComposerSendButton } from "./send-button";

function ExpandButton() {
  const t = useText();
  const colors = useComposerColors();
  const openEditor = useComposerLayout((layout) => layout.openEditor);
  return (
    <ComposerButton label={t("composer.editPromptFullScreen")} color={colors.chipSurface} onPress={openEditor}>
      <Maximize2 size={18} color={colors.text} strokeWidth={colors.iconStroke} />
    </ComposerButton>
  );
}

function MicrophoneButton() {
  const t = useText();
  const colors = useComposerColors();
  const input = useChatInput();
  return (
    <ComposerButton label={t("composer.dictateMessage")} onPress={() => void startVoiceInput(input)}>
      <Mic size={22} color={colors.iconContent} strokeWidth={colors.iconStroke} />
    </ComposerButton>
  );
}

/**
 * The text and its buttons: beside each other while the text fits on one line, then the text above them. The buttons
 * never move. While the user dictates, the text keeps its room.
 */
export function PromptRow({ addButton }: { addButton?: ReactNode }) {
  const isExpanded = useComposerLayout((layout) => layout.isExpanded);
  const isOverflowing = useComposerLayout((layout) => layout.isOverflowing);
  const isDictating = useIsDictating();
  const reach = useOutOfReach(isDictating);
  const trailing = isOverflowing ? 3 : 2;
  const room = isExpanded
    ? { paddingBottom: BUTTON + BUTTON_GAP }
    : {
        minHeight: BUTTON,
        paddingLeft: addButton ? BUTTON : 0,
        paddingRight: widthOfButtons(trailing) + BUTTON_GAP,
      };
  return (
    <View style={{ paddingHorizontal: CARD_PADDING.x, paddingVertical: CARD_PADDING.y }}>
      <View className="justify-center" style={[room, { opacity: isDictating ? 0 : 1 }]} {...reach}>
        <PromptField />
      </View>
      {isDictating ? (
        <VoiceRecordingRow />
      ) : (
        <>
          <View className="absolute" style={{ bottom: CARD_PADDING.y, left: CARD_PADDING.x }} {...keepFocus}>
            {addButton}
          </View>
          <View
            className="absolute flex-row items-center"
            style={{ bottom: CARD_PADDING.y, right: CARD_PADDING.x, gap: BUTTON_GAP }}
            {...keepFocus}
          >
            {isOverflowing && <ExpandButton />}
            <MicrophoneButton />
            <ComposerSendButton />
          </View>
        </>
      )}
    </View>
  );
}
