import { Directory, File, Paths } from "expo-file-system";

import { randomUUID } from "./random-uuid";

export type MediaFile = {
  /** For the copy that leaves the app: ASCII letters, digits, "_", "." and "-", with an extension. */
  name: string;
  /** On the web, or a local file. */
  source: string;
};

/** Each copy gets a folder of its own: two pictures may have the same name. */
async function download({ name, source }: MediaFile): Promise<{ uri: string; remove: () => void }> {
  const folder = new Directory(Paths.cache, "media", randomUUID());
  folder.create({ intermediates: true });
  const remove = () => folder.delete();
  try {
    const { uri } = await File.downloadFileAsync(source, new File(folder, name));
    return { uri, remove };
  } catch (failure) {
    remove();
    throw failure;
  }
}

const isRemote = ({ source }: MediaFile) => /^https?:\/\//i.test(source);

/** Puts a picture or video into the phone's photos. False when the user doesn't allow it. */
export async function saveMedia(file: MediaFile, kind: "image" | "video"): Promise<boolean> {
  const { Asset, requestPermissionsAsync } = await import("expo-media-library");
  const { granted } = await requestPermissionsAsync(true, [kind === "image" ? "photo" : "video"]);
  if (!granted) return false;
  if (!isRemote(file)) {
    await Asset.create(file.source);
    return true;
  }
  const copy = await download(file);
  try {
    await Asset.create(copy.uri);
  } finally {
    copy.remove();
  }
  return true;
}

/** Opens the system's share sheet and waits until it is done. The copy stays: the app that takes it may read it later. */
export async function shareMedia(file: MediaFile): Promise<void> {
  const { shareAsync } = await import("expo-sharing");
  await shareAsync(isRemote(file) ? (await download(file)).uri : file.source);
}
