import type { GestureResponderEvent, PressableProps } from "react-native";

import type * as device from "./holdable";

type ContextMenuEvent = { nativeEvent: PointerEvent; preventDefault: () => void };

/**
 * The mouse's other button and the keyboard's menu key hold too, and so does Enter where a press does nothing else. A
 * finger that holds is reported as a long press already.
 */
export const holdable: typeof device.holdable = ({ onHold, onPress }) =>
  ({
    ...(!onPress && { role: "button", "aria-haspopup": "menu" }),
    // A key comes without a native event, and a screen reader clicks without a pointer.
    onPress: onPress ?? ((event) => !(event.nativeEvent as unknown as MouseEvent | undefined)?.detail && onHold(event)),
    onLongPress: onHold,
    onContextMenu(event: ContextMenuEvent) {
      event.preventDefault();
      if (event.nativeEvent.pointerType !== "touch") onHold(event as unknown as GestureResponderEvent);
    },
  }) as PressableProps;
