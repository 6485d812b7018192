import { setStringAsync } from "expo-clipboard";

/** Nobody waits for the clipboard, and a refusal changes nothing for the app. */
export function copyText(text: string): void {
  setStringAsync(text).catch((error: unknown) => console.warn("The text could not be copied", error));
}
