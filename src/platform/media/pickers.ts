import type { ImagePickerAsset } from "expo-image-picker";

export type PickedFile = {
  name: string;
  /** In bytes; 0 if unknown. */
  size: number;
  /** Empty if unknown. */
  mimeType: string;
  /** The local file. */
  uri: string;
};

/** Width and height are 0 if unknown. */
export type PickedPhoto = {
  width: number;
  height: number;
} & PickedFile;

type FileChoice = { type?: string | string[]; multiple?: boolean };

/** Lets the user pick documents. The list is empty when they cancel. */
export async function pickFiles({ type = "*/*", multiple = true }: FileChoice = {}): Promise<PickedFile[]> {
  const { getDocumentAsync } = await import("expo-document-picker");
  // Android would copy on the main thread, and the app would freeze while a cloud file is downloaded.
  const { assets } = await getDocumentAsync({ type, multiple, copyToCacheDirectory: false });
  // Unknown values are null on Android, although the types say otherwise.
  return (assets ?? []).map(({ name, size, mimeType, uri }) => ({
    name,
    size: size ?? 0,
    mimeType: mimeType ?? "",
    uri,
  }));
}

/** `quality` is that of the JPEGs, from 0 to 1. With 1 the photos aren't changed. */
type PhotoChoice = { multiple?: boolean; quality?: number };

/** Lets the user pick photos, and returns them in the order in which they were picked. */
export async function pickPhotos({ multiple = true, quality = 1 }: PhotoChoice = {}): Promise<PickedPhoto[]> {
  const { launchImageLibraryAsync } = await import("expo-image-picker");
  const { assets } = await launchImageLibraryAsync({
    mediaTypes: ["images"],
    allowsMultipleSelection: multiple,
    orderedSelection: multiple,
    quality,
  });
  const photos = (assets ?? []).map(photoOf);
  return quality < 1 ? photos.map(withWrittenType) : photos;
}

/** Android may end the app while the photo picker is open. This returns the photos picked then, once. */
export async function photosPickedBeforeRestart(): Promise<PickedPhoto[]> {
  const { getPendingResultAsync } = await import("expo-image-picker");
  const result = await getPendingResultAsync();
  return result && "assets" in result ? (result.assets ?? []).map(photoOf) : [];
}

const photoOf = ({ fileName, fileSize, mimeType, uri, width, height }: ImagePickerAsset): PickedPhoto => ({
  name: fileName || `image-${Date.now()}.jpg`,
  size: fileSize ?? 0,
  mimeType: mimeType ?? "",
  uri,
  width,
  height,
});

/** Android compresses a WebP to a JPEG, but still reports the type and name of the WebP. */
export const withWrittenType = (photo: PickedPhoto): PickedPhoto =>
  photo.mimeType === "image/webp" && photo.uri.startsWith("file:")
    ? { ...photo, name: photo.name.replace(/\.webp$/i, ".jpg"), mimeType: "image/jpeg" }
    : photo;
