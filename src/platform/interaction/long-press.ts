import type { GestureResponderEvent, PressableProps } from "react-native";

type LongPressableOptions = {
  /** The event has no coordinates when it comes from a screen reader or a key. */
  onHold: (event: GestureResponderEvent) => void;
  onPress?: PressableProps["onPress"];
  /** More actions for the screen reader's menu, by name. */
  actions?: Record<string, { label: string; run: () => void }>;
};

/** As long as for `Pressable`. */
const LONG_PRESS_MS = 500;

type TouchTimes = { startTimeStamp: number; currentTimeStamp: number };
type Released = GestureResponderEvent & { touchHistory?: { touchBank: (TouchTimes | undefined)[] } };

/** Uses the touch's own times: a busy phone handles its end too late for `Pressable`, which takes it for a tap. */
function wasHeld({ touchHistory, nativeEvent }: Released): boolean {
  const touch = touchHistory?.touchBank[Number(nativeEvent.identifier)];
  return touch !== undefined && touch.currentTimeStamp - touch.startTimeStamp >= LONG_PRESS_MS;
}

/** Props of a `Pressable` with a long press, which screen readers offer as an action too. */
export const longPressable = ({ onHold, onPress, actions = {} }: LongPressableOptions): PressableProps => ({
  onPress: onPress && ((event) => (wasHeld(event) ? onHold(event) : onPress(event))),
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
