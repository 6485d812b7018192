/** `record[key]` for keys from outside, such as a link's. Without the check "constructor" would find a function. */
export const ownValue = <Value>(record: Readonly<Record<string, Value>>, key: string): Value | undefined =>
  Object.hasOwn(record, key) ? record[key] : undefined;
