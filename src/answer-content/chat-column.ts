import { useContext } from "react";
import { useWindowDimensions } from "react-native";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";

import { chatColumn, columnWidth, mediaWidth, type ChatColumn, type MediaKind } from "./media-size";

const NO_INSETS = { left: 0, right: 0 };

/** The part of the window beside the system's buttons, which a turned phone has at its left or right. */
export function useUsableArea(): ChatColumn {
  const { width } = useWindowDimensions();
  const { left, right } = useContext(SafeAreaInsetsContext) ?? NO_INSETS;
  return { left, width: width - left - right };
}

/** The chat's column in the window. It changes when the phone is turned or the screen is split. */
export function useChatColumn(): ChatColumn {
  const area = useUsableArea();
  const { left, width } = chatColumn(area.width);
  return { left: area.left + left, width };
}

/** How wide media may be. */
export const useColumnWidth = (): number => columnWidth(useUsableArea().width);

/** How wide a picture or video of this aspect is drawn. */
export const useMediaWidth = (aspect: number, kind: MediaKind): number =>
  mediaWidth(useUsableArea().width, aspect, kind);
