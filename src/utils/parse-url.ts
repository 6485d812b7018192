/** `new URL`, which returns undefined for an invalid address instead of throwing. */
export function parseUrl(address: string | undefined): URL | undefined {
  try {
    return new URL(address ?? "");
  } catch {
    return undefined;
  }
}
