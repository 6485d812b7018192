import { decodeEntities } from "./entities";

const ATTRIBUTE = /(?<![\w-])([\w-]+)\s*=\s*"([^"]*)"/g;

export type TagAttributes = ReadonlyMap<string, string>;

/** The double-quoted attributes of a tag, by their names in lower case. */
export const readAttributes = (tag: string): TagAttributes =>
  new Map(
    Array.from(tag.matchAll(ATTRIBUTE), ([, name = "", value = ""]) => [
      name.toLowerCase(),
      decodeEntities(value, { isInTag: true }),
    ]),
  );
