import type { GestureResponderEvent, PressableProps } from "react-native";

type HoldableOptions = {
  /** Has no place when it comes from a screen reader or a key. */
  onHold: (event: GestureResponderEvent) => void;
  onPress?: PressableProps["onPress"];
  /** What else a screen reader offers here, by name. */
  actions?: Record<string, { label: string; run: () => void }>;
};

/** For a pressable that answers to a hold: the same for those who can't hold a finger still. */
export const holdable = ({ onHold, onPress, actions = {} }: HoldableOptions): PressableProps => ({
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
