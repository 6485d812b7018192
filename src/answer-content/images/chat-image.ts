import { localPreviewFor } from "@/chat/staged/local-previews";
import type { MediaFile } from "@/platform/media/media-file";

import { addressName, safeFileName } from "../media-name";

/** One picture of a message. */
export type ChatImage = {
  id: string;
  /** On the web. */
  url?: string;
  /** The local file, used where there is no `url`. */
  uri?: string;
  fileName?: string;
  width?: number;
  height?: number;
};

const EXTENSION = /\.(?:jpe?g|png|webp|gif|heic)$/i;

export const imageSource = ({ url, uri }: ChatImage): string => url ?? uri ?? "";

/** A photo that this phone sent is shown from its own file. */
export const tileSource = (image: ChatImage): string => localPreviewFor(image.id)?.uri ?? imageSource(image);

export function imageFileOf(image: ChatImage): MediaFile {
  const source = imageSource(image);
  const name = [image.fileName, addressName(source)].find((candidate) => candidate && EXTENSION.test(candidate));
  return { name: safeFileName(name ?? `zephal-${image.id}`, EXTENSION, ".jpg"), source };
}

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
