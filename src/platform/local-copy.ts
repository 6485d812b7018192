import { Directory, File, Paths } from "expo-file-system";

import { randomUUID } from "./random-uuid";

export type LocalCopy = { uri: string; remove: () => void };

/** Browsers take these letters in an address, Android's downloads refuse them. */
const LOOSE_LETTERS = /[\s"<>[\\\]^`{|}]|%(?![\da-f]{2})/gi;

/** Downloads a file into the cache. Each copy gets a folder of its own: two files may have the same name. */
export async function downloadCopy(address: string, name: string): Promise<LocalCopy> {
  const folder = new Directory(Paths.cache, "media", randomUUID());
  folder.create({ intermediates: true });
  const remove = () => folder.delete();
  try {
    const { uri } = await File.downloadFileAsync(
      address.replace(LOOSE_LETTERS, encodeURIComponent),
      new File(folder, name),
      // Without one, Android writes the file on the thread that hands on answers, which then stand still.
      { signal: new AbortController().signal },
    );
    return { uri, remove };
  } catch (failure) {
    remove();
    throw failure;
  }
}
