import { useWindowDimensions } from "react-native";

import { chatColumn, columnWidth, mediaWidth, type ChatColumn, type MediaKind } from "./media-size";

/** Where the chat's column stands; follows a turned phone and a split screen. */
export const useChatColumn = (): ChatColumn => chatColumn(useWindowDimensions().width);

/** How wide media may be. */
export const useColumnWidth = (): number => columnWidth(useWindowDimensions().width);

/** How wide a picture or video of this aspect is drawn. */
export const useMediaWidth = (aspect: number, kind: MediaKind): number =>
  mediaWidth(useWindowDimensions().width, aspect, kind);
