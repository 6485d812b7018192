/*
 * Offers a list of chats over the conversation while the prompt ends with "@", and stages the
 * chosen one for the prompt. The sheet has no open state of its own: it is derived from the
 * composer's text, so it closes when the mention is taken out of that text. A pick, a press beside
 * the list and the back button all end in `close`.
 */
import { useIsFocused } from "expo-router";
import { useEffect, useRef } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import Animated, { useAnimatedStyle } from "react-native-reanimated";
import { useSafeAreaInsets } from "react-native-safe-area-context";

import { useChatColumn } from "@/answer-content/chat-column";
import { focusComposer } from "@/chat/composer/composer-focus";
import { endsWithMention, withoutMention, type ChatRef } from "@/chat/refs/chat-refs";
import { useChatInput, useChatProjectId, useChatSession, useComposerLayout } from "@/chat/store/chat-provider";
import { useConversationContext } from "@/conversation/conversation-context";
import { BottomSheet, type SheetHostProps } from "@/design/dialogs/bottom-sheet";
import { HEADER_HEIGHT } from "@/design/theme/chat-sizes";
import { useText } from "@/i18n";
import { useIgnoreEarlyTaps } from "@/platform/interaction/accidental-taps";
import { announce } from "@/platform/interaction/announce";
import { useBackPress } from "@/platform/interaction/back-press";
import { hapticSelect } from "@/utils/haptics";

import { ChatRefPicker } from "./chat-ref-picker";

/** Opens when the prompt ends with an "@", to choose a chat to refer to. */
export function ChatRefSheet() {
  const t = useText();
  const { staged, chatStore } = useChatSession();
  const input = useChatInput();
  const isInProject = useChatProjectId() !== undefined;
  const isEditorOpen = useComposerLayout((layout) => layout.isEditorOpen);
  const { coveredHeight } = useConversationContext();

  // Reads the text from the store at the time of the call, not from the last render, so that
  // nothing typed in between is lost. Removing the mention is what makes `isOpen` false; without
  // it the sheet would stay.
  function close() {
    const { input, setInput } = chatStore.getState();
    setInput(withoutMention(input));
    focusComposer();
  }

  function pick(chatRef: ChatRef) {
    hapticSelect();
    staged.getState().setChatRef(chatRef);
    close();
  }

  return (
    <BottomSheet
      isOpen={!isInProject && !isEditorOpen && endsWithMention(input)}
      onClose={close}
      size="half"
      label={t("chat.refSheet.title")}
      host={BehindComposer}
      coveredHeight={coveredHeight}
    >
      <ChatRefPicker onPick={pick} />
    </BottomSheet>
  );
}

/**
 * Holds the sheet within the chat, because a layer of its own would take the keyboard: whoever types a word that begins
 * with "@" just types on.
 */
function BehindComposer({ label = "", isLeaving, onClose, children }: SheetHostProps) {
  const t = useText();
  const { top } = useSafeAreaInsets();
  const column = useChatColumn();
  const { keyboardLift } = useConversationContext();
  const area = useRef<View>(null);
  useIgnoreEarlyTaps(undefined, area);
  // Stops listening once the sheet is on its way out or the screen is out of focus, so that a
  // second back press isn't spent on a sheet that is already closing.
  useBackPress(useIsFocused() && !isLeaving, onClose);
  useEffect(() => announce(label), [label]);
  // Follows the keyboard through a shared value, without rendering again for each step of its
  // movement.
  const aboveKeyboard = useAnimatedStyle(() => ({ bottom: keyboardLift.get() }));
  // While the sheet leaves, "box-only" keeps touches from its children, so no chat can be picked
  // twice. The close button fills the whole area behind the content, and the "box-none" of the
  // column lets touches on its bare parts fall through to it.
  return (
    <Animated.View
      ref={area}
      role="dialog"
      aria-label={label}
      className="absolute right-0 left-0"
      style={[{ top: top + HEADER_HEIGHT }, aboveKeyboard]}
      pointerEvents={isLeaving ? "box-only" : "box-none"}
    >
      <Pressable
        role="button"
        aria-label={t("common.close")}
        focusable={false}
        tabIndex={-1}
        className="web:cursor-default"
        style={StyleSheet.absoluteFill}
        onPress={onClose}
      />
      <View className="flex-1" style={{ marginLeft: column.left, width: column.width }} pointerEvents="box-none">
        {children}
      </View>
    </Animated.View>
  );
}
