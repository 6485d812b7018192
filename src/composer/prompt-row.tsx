/*
 * Lays out the prompt's field with its buttons, which float over the padding that the row leaves
 * free for them. The field reports its height to the layout store, and the row reads back whether
 * the text is expanded or overflowing and changes its padding accordingly. Dictation replaces the
 * buttons with the recording row but keeps the field mounted.
 */
import Maximize2 from "lucide-react-native/icons/maximize-2";
import Mic from "lucide-react-native/icons/mic";
import type { ReactNode } from "react";
import { View } from "react-native";

import { useChatInput, useComposerLayout } from "@/chat/store/chat-provider";
import { COMPOSER, widthOfButtons } from "@/design/theme/chat-sizes";
import { useText } from "@/i18n";
import { keepFocus } from "@/platform/interaction/keep-focus";
import { useInert } from "@/platform/interaction/inert";

import { ComposerButton, ComposerIcon } from "./composer-button";
import { VoiceRecordingRow } from "./dictation/recording-row";
import { useIsDictating } from "./dictation/use-voice-input";
import { startVoiceInput } from "./dictation/voice-input";
import { PromptField } from "./prompt-field";
import { ComposerSendButton } from "./send-button";

/**
 * The same sizes place the buttons and reserve the room for them, so the two can't drift apart.
 */
const { button, buttonGap, paddingX, paddingY } = COMPOSER;

/**
 * Rendered only while the text overflows. It just sets the store's flag; the editor itself is
 * mounted elsewhere in the composer.
 */
function ExpandButton() {
  const t = useText();
  const openEditor = useComposerLayout((layout) => layout.openEditor);
  return (
    <ComposerButton label={t("composer.editPromptFullScreen")} className="bg-user-bubble" onPress={openEditor}>
      <ComposerIcon icon={Maximize2} className="size-[18px]" />
    </ComposerButton>
  );
}

function MicrophoneButton() {
  const t = useText();
  // Dictation starts from the text that is already in the prompt, so the button needs its current
  // value.
  const input = useChatInput();
  return (
    <ComposerButton label={t("composer.dictateMessage")} onPress={() => void startVoiceInput(input)}>
      <ComposerIcon icon={Mic} />
    </ComposerButton>
  );
}

/**
 * The text and its buttons, side by side while the text fits on one line; a longer text is above the buttons. While the
 * user dictates, the text is invisible but still takes its room, so that the card's height doesn't change.
 */
export function PromptRow({ addButton }: { addButton?: ReactNode }) {
  const isExpanded = useComposerLayout((layout) => layout.isExpanded);
  const isOverflowing = useComposerLayout((layout) => layout.isOverflowing);
  const isDictating = useIsDictating();
  // Opacity alone would leave the invisible field within reach of input while the user dictates.
  const inert = useInert(isDictating);
  // Must match the buttons rendered below: microphone and send, plus the expand button when the
  // text overflows. With a wrong count the text would run under them or wrap too early.
  const buttonCount = isOverflowing ? 3 : 2;
  // An expanded text takes the full width and leaves one row of buttons free beneath it. Otherwise
  // the room is left at the sides, on the left only if there is an add button, and the minimum
  // height keeps a single line as high as the buttons.
  const padding = isExpanded
    ? { paddingBottom: button + buttonGap }
    : {
        minHeight: button,
        paddingLeft: addButton ? button : 0,
        paddingRight: widthOfButtons(buttonCount) + buttonGap,
      };
  return (
    <View style={{ paddingHorizontal: paddingX, paddingVertical: paddingY }}>
      <View className="justify-center" style={[padding, { opacity: isDictating ? 0 : 1 }]} {...inert}>
        <PromptField />
      </View>
      {isDictating ? (
        <VoiceRecordingRow />
      ) : (
        <>
          <View className="absolute" style={{ bottom: paddingY, left: paddingX }} {...keepFocus}>
            {addButton}
          </View>
          <View
            className="absolute flex-row items-center"
            style={{ bottom: paddingY, right: paddingX, gap: buttonGap }}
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
