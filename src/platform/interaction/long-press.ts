import type { GestureResponderEvent, PressableProps } from "react-native";

type LongPressableOptions = {
  /** The event has no coordinates when it comes from a screen reader or a key. */
  onHold: (event: GestureResponderEvent) => void;
  onPress?: PressableProps["onPress"];
  /** More actions for the screen reader's menu, by name. */
  actions?: Record<string, { label: string; run: () => void }>;
};

/** Props of a `Pressable` with a long press, which screen readers offer as an action too. */
export const longPressable = ({ onHold, onPress, actions = {} }: LongPressableOptions): PressableProps => ({
  onPress,
  onLongPress: onHold,
  accessibilityActions: [
    { name: "longpress" },
    ...Object.entries(actions).map(([name, { label }]) => ({ name, label })),
  ],
  onAccessibilityAction(event) {
    const { actionName } = event.nativeEvent;
    if (actionName === "longpress") onHold(event as unknown as GestureResponderEvent);
    else actions[actionName]?.run();
  },
});
