import type { GestureResponderEvent, PressableProps } from "react-native";

import type * as device from "./long-press";

/** As long as for `Pressable`. */
const LONG_PRESS_MS = 500;

let downAt = 0;
window.addEventListener("pointerdown", ({ timeStamp }) => void (downAt = timeStamp), { capture: true });

type ContextMenuEvent = { nativeEvent: PointerEvent; preventDefault: () => void };

/**
 * The right mouse button and the keyboard's menu key count as a long press, and so does Enter if there is no `onPress`.
 * A finger's long press sends a contextmenu event too, which must not count twice.
 */
export const longPressable: typeof device.longPressable = ({ onHold, onPress }) =>
  ({
    ...(!onPress && { role: "button", "aria-haspopup": "menu" }),
    onPress(event) {
      // An Enter key has no native event, and a screen reader's click has `detail` 0.
      const click = event.nativeEvent as unknown as MouseEvent | undefined;
      // A busy page handles the end of a long press too late for `Pressable`, which takes it for a tap.
      const isHold = click?.detail ? click.timeStamp - downAt >= LONG_PRESS_MS : !onPress;
      if (isHold) onHold(event);
      else onPress?.(event);
    },
    onLongPress: onHold,
    onContextMenu(event: ContextMenuEvent) {
      event.preventDefault();
      if (event.nativeEvent.pointerType !== "touch") onHold(event as unknown as GestureResponderEvent);
    },
  }) as PressableProps;
