/** Longer names are cut: addresses can give names that no file system takes. */
const LONGEST_STEM = 100;

function unescape(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** The file's name at the end of an address. */
export const addressName = (address: string): string => unescape(address.split("?", 1)[0]!).split("/").at(-1)!;

/** A name that every file system takes, with the extension it ends in or else the given one. */
export function safeFileName(name: string, extension: RegExp, otherwise: string): string {
  const safe = name.replace(/[^\w.-]/gu, "_");
  const [ending = ""] = extension.exec(safe) ?? [];
  return safe.slice(0, safe.length - ending.length).slice(0, LONGEST_STEM) + (ending || otherwise);
}
