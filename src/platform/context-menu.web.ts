import type { GestureResponderEvent, PressableProps } from "react-native";

/** The mouse's other button and the keyboard's menu key. A finger that holds is reported as a long press already. */
export const contextMenu = (open: (event: GestureResponderEvent) => void): PressableProps =>
  ({
    onContextMenu: (event: { nativeEvent: PointerEvent; preventDefault: () => void }) => {
      event.preventDefault();
      if (event.nativeEvent.pointerType !== "touch") open(event as unknown as GestureResponderEvent);
    },
  }) as PressableProps;
