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

/** Width by height, by source. */
const knownAspects = new Map<string, number>();

/** Lets a picture that comes back on screen have its size before it has loaded again. */
export const rememberAspect = (source: string, aspect: number): void => void knownAspects.set(source, aspect);

export const knownAspect = (image: ChatImage): number | undefined =>
  knownAspects.get(tileSource(image)) ?? localPreviewFor(image.id)?.ratio;

/** Width by height, as well as it is known before the picture has loaded. */
export function expectedAspect(image: ChatImage): number {
  const { width, height } = image;
  return knownAspect(image) ?? (width && height ? width / height : 1);
}
