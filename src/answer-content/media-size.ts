import { COLUMN_WIDTH } from "@/design/theme/chat-sizes";

export type MediaKind = "image" | "video";

export const MAX_MEDIA_HEIGHT = 360;
export const MAX_IMAGE_WIDTH = 420;

/** Between the chat's column and its media, both sides together. */
const MEDIA_INSET = 32;

export type ChatColumn = { left: number; width: number };

/** The centred column of a chat. */
export function chatColumn(availableWidth: number): ChatColumn {
  const width = Math.min(availableWidth, COLUMN_WIDTH);
  return { left: (availableWidth - width) / 2, width };
}

/** How wide media may be. */
export const columnWidth = (availableWidth: number): number => chatColumn(availableWidth).width - MEDIA_INSET;

/** The greatest width at which a picture or video of this aspect, width by height, fits its limits. */
export function mediaWidth(availableWidth: number, aspect: number, kind: MediaKind): number {
  const widest = kind === "image" ? MAX_IMAGE_WIDTH : Infinity;
  return Math.min(columnWidth(availableWidth), widest, MAX_MEDIA_HEIGHT * aspect);
}

/** Reads "16:9". */
export function parseAspectRatio(text = ""): number | undefined {
  const [width, height] = text.split(":").map(Number);
  return width && height ? width / height : undefined;
}
