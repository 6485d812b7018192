import type { ImagePickerAsset } from "expo-image-picker";

export type PickedFile = {
  name: string;
  /** In bytes; 0 when the picker didn't tell. */
  size: number;
  /** Empty when the picker didn't tell. */
  mimeType: string;
  /** The local file. */
  uri: string;
};

/** Width and height are 0 when the picker didn't tell. */
export type PickedPhoto = {
  width: number;
  height: number;
} & PickedFile;

type FileChoice = { type?: string | string[]; multiple?: boolean };

/** Asks for documents, of any type unless told. None when the user thinks better of it. */
export async function pickFiles({ type = "*/*", multiple = true }: FileChoice = {}): Promise<PickedFile[]> {
  const { getDocumentAsync } = await import("expo-document-picker");
  // A phone makes copies on the thread that draws: the app would stand still while a cloud file is fetched.
  const { assets } = await getDocumentAsync({ type, multiple, copyToCacheDirectory: false });
  // What a phone can't tell is null here, whatever the types say.
  return (assets ?? []).map(({ name, size, mimeType, uri }) => ({
    name,
    size: size ?? 0,
    mimeType: mimeType ?? "",
    uri,
  }));
}

/** Up to 1, which leaves the photos as they are. */
type PhotoChoice = { multiple?: boolean; quality?: number };

/** Asks for photos, in the order in which they were chosen. */
export async function pickPhotos({ multiple = true, quality = 1 }: PhotoChoice = {}): Promise<PickedPhoto[]> {
  const { launchImageLibraryAsync } = await import("expo-image-picker");
  const { assets } = await launchImageLibraryAsync({
    mediaTypes: ["images"],
    allowsMultipleSelection: multiple,
    orderedSelection: multiple,
    quality,
  });
  const photos = (assets ?? []).map(photoOf);
  return quality < 1 ? photos.map(asWritten) : photos;
}

/** The photos of a picker beneath which Android ended the app. It gives them once. */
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

/** A phone makes a JPEG of the WebP that it compresses, but tells what it was before. */
export const asWritten = (photo: PickedPhoto): PickedPhoto =>
  photo.mimeType === "image/webp" && photo.uri.startsWith("file:")
    ? { ...photo, name: photo.name.replace(/\.webp$/i, ".jpg"), mimeType: "image/jpeg" }
    : photo;
