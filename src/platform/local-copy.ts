import { Directory, File, Paths } from "expo-file-system";

import { randomUUID } from "./random-uuid";

export type LocalCopy = { uri: string; remove: () => void };

/** Downloads a file into the cache. Each copy gets a folder of its own: two files may have the same name. */
export async function downloadCopy(address: string, name: string): Promise<LocalCopy> {
  const folder = new Directory(Paths.cache, "media", randomUUID());
  folder.create({ intermediates: true });
  const remove = () => folder.delete();
  try {
    const { uri } = await File.downloadFileAsync(address, new File(folder, name));
    return { uri, remove };
  } catch (failure) {
    remove();
    throw failure;
  }
}
