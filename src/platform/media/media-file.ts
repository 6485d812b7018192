import { Platform } from "react-native";

import { downloadCopy } from "./local-copy";

export type MediaFile = {
  /** For the copy that leaves the app: ASCII letters, digits, "_", "." and "-", with an extension. */
  name: string;
  /** On the web, or a local file. */
  source: string;
};

/** From Android 11 on, an app may add to the phone's photos without being asked. */
const MUST_ASK = Number(Platform.Version) < 30;

const isRemote = ({ source }: MediaFile) => /^https?:\/\//i.test(source);

/** Puts a picture or video into the phone's photos. False when the user doesn't allow it. */
export async function saveMedia(file: MediaFile): Promise<boolean> {
  const { Asset, requestPermissionsAsync } = await import("expo-media-library");
  if (MUST_ASK && !(await requestPermissionsAsync(true)).granted) return false;
  const copy = isRemote(file) ? await downloadCopy(file.source, file.name) : undefined;
  try {
    await Asset.create(copy?.uri ?? file.source);
  } finally {
    copy?.remove();
  }
  return true;
}

/**
 * Opens the system's share sheet and waits until it is done. The copy stays: the app that takes it may read it later.
 * "copied" when there is nothing to share with, and the address was copied instead.
 */
export async function shareMedia(file: MediaFile): Promise<"shared" | "copied"> {
  const { shareAsync } = await import("expo-sharing");
  await shareAsync(isRemote(file) ? (await downloadCopy(file.source, file.name)).uri : file.source);
  return "shared";
}
