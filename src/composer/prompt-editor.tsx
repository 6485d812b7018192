/*
 * Shows the composer's text on a page that slides over the whole screen. The layout store decides
 * whether it is open, and the prompt itself stays in the chat's store, so nothing has to be copied
 * back when the page closes. The outer component handles presence, sliding and focus; the inner
 * one holds the bar and the field and exists only while the page is present.
 */
import ArrowUp from "lucide-react-native/icons/arrow-up";
import Minimize2 from "lucide-react-native/icons/minimize-2";
import { type RefObject, useRef } from "react";
import { type TextInput as NativeTextInput, useWindowDimensions, View } from "react-native";
import { KeyboardAvoidingView } from "react-native-keyboard-controller";
import Animated, { useAnimatedStyle } from "react-native-reanimated";

import { useChatGeneration, useChatThreadLoading, useComposerLayout } from "@/chat/store/chat-provider";
import { IconButton } from "@/design/controls/icon-button";
import { usePresence } from "@/design/dialogs/presence";
import { Text, TextInput } from "@/design/text/text";
import { useText } from "@/i18n";
import { focusAtEnd } from "@/platform/interaction/focus-at-end";
import { ModalLayer } from "@/platform/interaction/modal-layer";

import { ComposerError } from "./composer-error";
import { fieldLimit } from "./prompt-limit";
import { usePrompt } from "./use-prompt";

/**
 * Takes the field's ref from outside, because the layer around it focuses the field once it is
 * shown. The same ref lets `type` put the cursor back where a text that was too long has been cut.
 * The send button here never turns into a stop button: it is merely disabled while an answer runs
 * or the thread loads.
 */
function Page({ field }: { field: RefObject<NativeTextInput | null> }) {
  const t = useText();
  // The page has no draft of its own. Each change goes through `type`, which applies the limit,
  // and comes back as `input`.
  const { input, canSend, type, send } = usePrompt();
  const generating = useChatGeneration();
  const loading = useChatThreadLoading();
  const close = useComposerLayout((layout) => layout.closeEditor);
  return (
    <View className="flex-1 bg-background pt-safe px-safe pb-safe">
      <View className="flex-row items-center justify-between px-4 py-2">
        <IconButton icon={Minimize2} label={t("composer.collapsePrompt")} variant="ghost" onPress={close} />
        <Text variant="subhead" tone="muted">
          {t("composer.editingPrompt")}
        </Text>
        <IconButton
          icon={ArrowUp}
          label={t("composer.sendMessage")}
          disabled={!canSend || generating || loading}
          onPress={() => {
            // Sending leaves the page too, so that the conversation is visible again.
            close();
            send();
          }}
        />
      </View>
      <KeyboardAvoidingView className="flex-1" behavior="padding">
        <TextInput
          className="flex-1 px-4 pb-4 web:resize-none"
          variant="prose"
          ref={field}
          multiline
          textAlignVertical="top"
          maxLength={fieldLimit(input)}
          placeholder={t("composer.placeholder")}
          value={input}
          onChangeText={(text) => type(text, field.current)}
        />
        <View className="px-3">
          <ComposerError />
        </View>
      </KeyboardAvoidingView>
    </View>
  );
}

/**
 * In milliseconds.
 */
const ENTER_MS = 300;
const LEAVE_MS = 250;

/** Edits the composer's text on the whole screen, for long prompts. */
export function PromptFullscreenEditor() {
  const t = useText();
  const { height } = useWindowDimensions();
  const isOpen = useComposerLayout((layout) => layout.isEditorOpen);
  const close = useComposerLayout((layout) => layout.closeEditor);
  // Closing only sets `isOpen` to false. The page stays present while it leaves, or it would
  // vanish before it could slide out.
  const { isPresent, isLeaving, progress } = usePresence(null, isOpen, ENTER_MS, LEAVE_MS);
  const field = useRef<NativeTextInput>(null);
  // Progress 0 puts the page one window height down, just out of sight, and 1 puts it in place. In
  // a window 800 high, a progress of 0.25 moves it down by 600.
  const slide = useAnimatedStyle(() => ({ transform: [{ translateY: (1 - progress.get()) * height }] }));
  // Must come after all hooks, as their number may not change between renders.
  if (!isPresent) return null;
  return (
    <ModalLayer
      label={t("composer.editingPrompt")}
      isLeaving={isLeaving}
      onClose={close}
      onShow={() => focusAtEnd(field.current)}
    >
      <Animated.View className="flex-1" style={slide}>
        <Page field={field} />
      </Animated.View>
    </ModalLayer>
  );
}
