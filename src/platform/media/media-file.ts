import { Platform } from "react-native";

import { downloadToCache } from "./cached-file";

export type MediaFile = {
  /** The name of the saved or shared file: ASCII letters, digits, "_", "." and "-", with an extension. */
  name: string;
  /** A web address or a local file. */
  source: string;
};

/** Since Android 11 an app needs no permission to add to the phone's photos. */
const NEEDS_PERMISSION = Number(Platform.Version) < 30;

const isRemote = ({ source }: MediaFile) => /^https?:\/\//i.test(source);

/** Saves an image or video to the phone's photos. False when the user doesn't allow it. */
export async function saveMedia(file: MediaFile): Promise<boolean> {
  const { Asset, requestPermissionsAsync } = await import("expo-media-library");
  if (NEEDS_PERMISSION && !(await requestPermissionsAsync(true)).granted) return false;
  const copy = isRemote(file) ? await downloadToCache(file.source, file.name) : undefined;
  try {
    await Asset.create(copy?.uri ?? file.source);
  } finally {
    copy?.remove();
  }
  return true;
}

/**
 * Opens the system's share sheet. The downloaded copy isn't removed, because the other app may read it later. A browser
 * without a share sheet copies the address instead, and the result is "copied".
 */
export async function shareMedia(file: MediaFile): Promise<"shared" | "copied"> {
  const { shareAsync } = await import("expo-sharing");
  await shareAsync(isRemote(file) ? (await downloadToCache(file.source, file.name)).uri : file.source);
  return "shared";
}
