import { Directory, File, Paths } from "expo-file-system";

import { randomUUID } from "../device/random-uuid";

export type CachedFile = { uri: string; remove: () => void };

/** Characters that browsers allow in an address, but that make a download on Android fail. */
const UNENCODED = /[\s"<>[\\\]^`{|}]|%(?![\da-f]{2})/gi;

/** Each file gets its own folder, because two files may have the same name. */
function createFolder(): Directory {
  const folder = new Directory(Paths.cache, "media", randomUUID());
  folder.create({ intermediates: true });
  return folder;
}

/** Writes a file to the cache and returns its address. */
export function writeToCache(base64: string, name: string): string {
  const file = new File(createFolder(), name);
  file.write(base64, { encoding: "base64" });
  return file.uri;
}

/** Downloads a file to the cache. */
export async function downloadToCache(address: string, name: string): Promise<CachedFile> {
  const folder = createFolder();
  const remove = () => folder.delete();
  try {
    const { uri } = await File.downloadFileAsync(
      address.replace(UNENCODED, encodeURIComponent),
      new File(folder, name),
      // Without a signal, Android writes the file on the network thread, and a streamed answer would stop meanwhile.
      { signal: new AbortController().signal },
    );
    return { uri, remove };
  } catch (failure) {
    remove();
    throw failure;
  }
}
