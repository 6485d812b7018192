/** Returns undefined for invalid JSON, such as a tool's result of which only a part has arrived. */
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
