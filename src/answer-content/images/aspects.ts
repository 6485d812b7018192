import { localPreviewFor } from "@/chat/staged/local-previews";

import { tileSource, type ChatImage } from "./chat-image";

/** Width by height, by the source. */
const seen = new Map<string, number>();

/** A picture that was on screen comes back in its shape. */
export const rememberAspect = (source: string, aspect: number): void => void seen.set(source, aspect);

export const seenAspect = (image: ChatImage): number | undefined =>
  seen.get(tileSource(image)) ?? localPreviewFor(image.id)?.ratio;

/** Width by height, as far as it can be told before the picture is there. */
export function expectedAspect(image: ChatImage): number {
  const { width, height } = image;
  return seenAspect(image) ?? (width && height ? width / height : 1);
}
