import type { GestureResponderEvent, PressableProps } from "react-native";

import type * as device from "./long-press";

type ContextMenuEvent = { nativeEvent: PointerEvent; preventDefault: () => void };

/**
 * The right mouse button and the keyboard's menu key count as a long press, and so does Enter if there is no `onPress`.
 * A finger's long press sends a contextmenu event too, which must not count twice.
 */
export const longPressable: typeof device.longPressable = ({ onHold, onPress }) =>
  ({
    ...(!onPress && { role: "button", "aria-haspopup": "menu" }),
    // An Enter key has no native event, and a screen reader's click has `detail` 0.
    onPress: onPress ?? ((event) => !(event.nativeEvent as unknown as MouseEvent | undefined)?.detail && onHold(event)),
    onLongPress: onHold,
    onContextMenu(event: ContextMenuEvent) {
      event.preventDefault();
      if (event.nativeEvent.pointerType !== "touch") onHold(event as unknown as GestureResponderEvent);
    },
  }) as PressableProps;
