import { useContext } from "react";
import { useWindowDimensions } from "react-native";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";

import { chatColumn, columnWidth, mediaWidth, type ChatColumn, type MediaKind } from "./media-size";

const NO_INSETS = { left: 0, right: 0 };

/** What the system leaves of the window: on a turned phone it may have its buttons at the left or right. */
export function useRoom(): ChatColumn {
  const { width } = useWindowDimensions();
  const { left, right } = useContext(SafeAreaInsetsContext) ?? NO_INSETS;
  return { left, width: width - left - right };
}

/** Where the chat's column stands in the window; follows a turned phone and a split screen. */
export function useChatColumn(): ChatColumn {
  const room = useRoom();
  const { left, width } = chatColumn(room.width);
  return { left: room.left + left, width };
}

/** How wide media may be. */
export const useColumnWidth = (): number => columnWidth(useRoom().width);

/** How wide a picture or video of this aspect is drawn. */
export const useMediaWidth = (aspect: number, kind: MediaKind): number => mediaWidth(useRoom().width, aspect, kind);
