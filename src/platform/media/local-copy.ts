import { Directory, File, Paths } from "expo-file-system";

import { randomUUID } from "../device/random-uuid";

export type LocalCopy = { uri: string; remove: () => void };

/** Browsers take these letters in an address, Android's downloads refuse them. */
const LOOSE_LETTERS = /[\s"<>[\\\]^`{|}]|%(?![\da-f]{2})/gi;

/** Each copy in the cache gets a folder of its own: two files may have the same name. */
function createFolder(): Directory {
  const folder = new Directory(Paths.cache, "media", randomUUID());
  folder.create({ intermediates: true });
  return folder;
}

/** Writes a file into the cache, and gives its address. */
export function writeCopy(base64: string, name: string): string {
  const file = new File(createFolder(), name);
  file.write(base64, { encoding: "base64" });
  return file.uri;
}

/** Downloads a file into the cache. */
export async function downloadCopy(address: string, name: string): Promise<LocalCopy> {
  const folder = createFolder();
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
