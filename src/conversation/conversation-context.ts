import { createContext, useContext } from "react";
import type { LayoutChangeEvent, ViewStyle } from "react-native";
import type { AnimatedStyle, SharedValue } from "react-native-reanimated";

/** What the message list shares with the composer, the attachment panel and the rows inside it. */
export type ConversationContext = {
  /** Puts the composer at the lower edge, above the keyboard. */
  promptInputStyle: AnimatedStyle<ViewStyle>;
  /** The composer reports the size of its outermost view here. */
  onPromptInputLayout: (event: LayoutChangeEvent) => void;
  /** How much of the lower end of the conversation lies behind the composer. */
  coveredHeight: SharedValue<number>;
  /** How far the strip of staged photos is open, from 0 to 1. The attachment panel sets it. */
  composerStrip: SharedValue<number>;
  /** How far the keyboard reaches above the bottom safe area. */
  keyboardLift: SharedValue<number>;
  /** From 0, closed, to 1, open. */
  keyboardProgress: SharedValue<number>;
  /** Keeps the list from scrolling to its end for a moment, while a view in it opens. */
  holdFollow: () => void;
  scrollToBottom: () => void;
  scrollButtonStyle: AnimatedStyle<ViewStyle>;
  isScrollButtonReachable: boolean;
};

const Context = createContext<ConversationContext | null>(null);

export const ConversationProvider = Context.Provider;

export function useConversationContext(): ConversationContext {
  const conversation = useContext(Context);
  if (!conversation) throw new Error("useConversationContext must be used within <Conversation>");
  return conversation;
}

const doNothing = () => {};

/** Also works in rows that are drawn outside a conversation. */
export const useHoldFollow = (): (() => void) => useContext(Context)?.holdFollow ?? doNothing;
