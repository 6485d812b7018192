const ATTRIBUTE = /(?<![\w-])([\w-]+)\s*=\s*"([^"]*)"/g;
const REFERENCE = /&(?:#x([0-9a-f]+)|#(\d+)|(\w+));/gi;
const CHARACTERS = new Map([
  ["amp", "&"],
  ["apos", "'"],
  ["gt", ">"],
  ["lt", "<"],
  ["quot", '"'],
]);
const LAST_CODE_POINT = 0x10ffff;

/** Replaces character references; those that name no character stay as written. */
export function decodeReferences(text: string): string {
  return text.replace(REFERENCE, (written: string, hex?: string, decimal?: string, name?: string) => {
    if (name) return CHARACTERS.get(name.toLowerCase()) ?? written;
    const codePoint = hex ? parseInt(hex, 16) : parseInt(decimal ?? "", 10);
    return codePoint <= LAST_CODE_POINT ? String.fromCodePoint(codePoint) : written;
  });
}

export type TagAttributes = ReadonlyMap<string, string>;

/** The double-quoted attributes of a tag by their names in lower case. */
export const readAttributes = (tag: string): TagAttributes =>
  new Map(
    Array.from(tag.matchAll(ATTRIBUTE), ([, name = "", value = ""]) => [name.toLowerCase(), decodeReferences(value)]),
  );
