import { useIsFocused } from "expo-router";
import { useRef, useState, useSyncExternalStore, type ReactNode } from "react";
import { useWindowDimensions, View } from "react-native";
import { KeyboardGestureArea } from "react-native-keyboard-controller";
import Animated, { useDerivedValue } from "react-native-reanimated";
import { useSafeAreaInsets } from "react-native-safe-area-context";

import { useChatColumn } from "@/answer-content/chat-column";
import type { MessagePart } from "@/chat/parts/message-part";
import {
  useChatGeneration,
  useChatMessages,
  useChatSession,
  useChatThreadLoading,
  useEditingId,
} from "@/chat/store/chat-provider";
import { RowStatesProvider } from "@/chat/store/row-states";
import { isAnswering } from "@/chat/tree/message-tree";
import { ComposerScrim, HeaderScrim } from "@/design/effects/scrims";
import { useDrawer } from "@/design/panels/drawer-state";
import { HEADER_HEIGHT } from "@/design/theme/chat-sizes";
import { CSS_EASE_OUT } from "@/design/theme/motion";
import { useReducedMotion } from "@/design/theme/reduced-motion";
import { SelectableText } from "@/markdown/views/block-text";
import { isLayerOpen } from "@/platform/interaction/modal-layer";
import { useChatPreferences } from "@/utils/chat-preferences";

import { ConversationProvider } from "./conversation-context";
import { FADES, FadingLayer } from "./list/fading-layer";
import {
  BOTTOM_GAP,
  FIRST_COMPOSER_HEIGHT,
  LEAST_PROMPT_HEIGHT,
  LOADING_ANSWER_HEIGHT,
  SIDE_PADDING,
  TOP_GAP,
  TURN_SHARE,
} from "./list/geometry";
import { MessageList, type MessageListHandle } from "./list/message-list";
import { initialScrollState, updateScrollState, type ScrollState, type ScrollEvent } from "./list/scroll-state";
import { useComposerHeight } from "./list/use-composer-height";
import { useFloatingStyles } from "./list/use-floating-styles";
import { useKeyboardHeight } from "./list/use-keyboard-height";
import { useReveal } from "./list/use-reveal";
import { MessageMenu } from "./message-menu";
import { segmentParts } from "./rows/segment-parts";
import { toThreadRows, type ThreadRow } from "./rows/thread-rows";

/** The parts of the answer that is being generated, as far as they have arrived. */
export type LiveParts = { get: () => MessagePart[]; subscribe: (onChange: () => void) => () => void };

export type ConversationProps = {
  renderMessage: (row: ThreadRow) => ReactNode;
  liveParts: LiveParts;
  /** Shown while the chat has no messages. */
  emptyState: ReactNode;
  /** Shown while a saved chat loads. */
  placeholder?: ReactNode;
  /** The composer and other views over the list. */
  children?: ReactNode;
};

const FADE_IN = {
  transitionProperty: "opacity",
  transitionDuration: 260,
  transitionTimingFunction: CSS_EASE_OUT,
} as const;

/** The rows of the list. An answer gets more rows while it grows. */
function useThreadRows(liveParts: LiveParts): ThreadRow[] {
  const messages = useChatMessages();
  const answeringRows = useSyncExternalStore(liveParts.subscribe, () => segmentParts(liveParts.get()).starts.length);
  return toThreadRows(messages, answeringRows);
}

function useScrollState(): [ScrollState, (event: ScrollEvent) => void] {
  const editingId = useEditingId();
  const messages = useChatMessages();
  const scrollsOnSend = useChatPreferences((preferences) => preferences.scrollOnSend);
  const [state, setState] = useState(() => initialScrollState(messages));
  const next = updateScrollState(state, { kind: "messages", messages, editingId, scrollsOnSend });
  if (next !== state) setState(next);
  return [next, (event) => setState((now) => updateScrollState(now, event))];
}

/** A chat: the list of its messages, with the composer and other views over its end. */
export function Conversation({ renderMessage, liveParts, emptyState, placeholder, children }: ConversationProps) {
  const list = useRef<MessageListHandle>(null);
  const insets = useSafeAreaInsets();
  const windowHeight = useWindowDimensions().height;
  const column = useChatColumn();
  const isStill = useReducedMotion();
  const isOnTop = useIsFocused();
  const isGenerating = useChatGeneration();
  const isLoading = useChatThreadLoading();
  const editingId = useEditingId();
  const followsAnswers = useChatPreferences((preferences) => preferences.autoScroll);
  const isDrawerDragged = useDrawer((drawer) => drawer.isDragging);

  const rows = useThreadRows(liveParts);
  const messages = useChatMessages();
  const [{ heldIndex, isFollowing }, dispatchScroll] = useScrollState();
  const held = heldIndex === null ? undefined : messages[heldIndex];
  const heldRow = held && rows.findIndex(({ message }) => message.id === held.id);
  const hasMessages = rows.length > 0;
  const { isRevealed, onRowChange } = useReveal(hasMessages, isLoading);
  const [isAway, setAway] = useState(false);
  const { rowStates } = useChatSession();

  function scrollToBottom() {
    dispatchScroll({ kind: "scrolled to end" });
    list.current?.scrollToEnd(!isStill);
  }
  const { keyboardLift, keyboardProgress, keyboardInset } = useKeyboardHeight(
    insets.bottom,
    editingId !== null,
    // Don't scroll if the keyboard opens for a dialog or another screen.
    () => isOnTop && !isLayerOpen() && scrollToBottom(),
  );
  const { composerStrip, floatingHeight, listInset, onPromptInputLayout } = useComposerHeight();

  const topPadding = insets.top + HEADER_HEIGHT + TOP_GAP;
  /** The height for a prompt and its answer. Its composer has one line, because sending the prompt empties it. */
  const turnHeight = windowHeight - topPadding - FIRST_COMPOSER_HEIGHT - keyboardInset - BOTTOM_GAP;
  const promptHeight = Math.max(LEAST_PROMPT_HEIGHT, turnHeight * TURN_SHARE - LOADING_ANSWER_HEIGHT);

  const isScrollButtonReachable = hasMessages && isAway && editingId === null;
  const coveredHeight = useDerivedValue(() => floatingHeight.get() + insets.bottom);
  const { promptInputStyle, scrollButtonStyle, scrimStyle, emptyStateStyle } = useFloatingStyles({
    bottomInset: insets.bottom,
    floatingHeight,
    keyboardLift,
    isScrollButtonShown: isScrollButtonReachable,
    isEmpty: !hasMessages,
    isEditing: editingId !== null,
  });

  return (
    <ConversationProvider
      value={{
        promptInputStyle,
        onPromptInputLayout,
        coveredHeight,
        composerStrip,
        keyboardLift,
        keyboardProgress,
        holdFollow: () => list.current?.stay(),
        scrollToBottom,
        scrollButtonStyle,
        isScrollButtonReachable,
      }}
    >
      <View className="flex-1 bg-background">
        {/* Before Android 11 `KeyboardGestureArea` only draws its children. */}
        <View className="flex-1" style={{ marginLeft: column.left, width: column.width }}>
          <KeyboardGestureArea interpolator="ios" offset={listInset} style={{ flex: 1 }}>
            {hasMessages && (
              <Animated.View style={[{ flex: 1, opacity: isRevealed ? 1 : 0 }, isStill ? undefined : FADE_IN]}>
                <SelectableText isSelectable={!isDrawerDragged}>
                  <RowStatesProvider value={rowStates}>
                    <MessageList
                      ref={list}
                      rows={rows}
                      partsOf={(message) => (isAnswering(message) ? liveParts.get() : message.parts)}
                      renderMessage={renderMessage}
                      topPadding={topPadding}
                      bottomPadding={listInset + BOTTOM_GAP}
                      keyboardInset={keyboardInset}
                      heldRow={heldRow}
                      heldHeight={editingId === null ? promptHeight : undefined}
                      isEditing={editingId !== null}
                      isAnswering={isGenerating}
                      isFollowing={isFollowing && (followsAnswers || !isGenerating)}
                      onRowChange={onRowChange}
                      isAway={isAway}
                      onAwayFromEnd={setAway}
                      onUserScroll={() => dispatchScroll({ kind: "scrolled by hand" })}
                    />
                  </RowStatesProvider>
                </SelectableText>
              </Animated.View>
            )}
            <FadingLayer isShown={!hasMessages && !isLoading} fade={FADES.emptyState}>
              <Animated.View
                className="flex-1 justify-center"
                style={[{ paddingHorizontal: SIDE_PADDING, paddingTop: topPadding }, emptyStateStyle]}
              >
                {emptyState}
              </Animated.View>
            </FadingLayer>
            {placeholder && (
              <FadingLayer isShown={isLoading || !isRevealed} fade={FADES.placeholder}>
                <View className="flex-1" style={{ paddingHorizontal: SIDE_PADDING, paddingTop: topPadding }}>
                  {placeholder}
                </View>
              </FadingLayer>
            )}
          </KeyboardGestureArea>
        </View>
        <HeaderScrim height={insets.top + HEADER_HEIGHT} />
        <Animated.View pointerEvents="none" className="absolute right-0 bottom-0 left-0" style={scrimStyle}>
          <ComposerScrim />
        </Animated.View>
        {children}
        <MessageMenu />
      </View>
    </ConversationProvider>
  );
}
