import { setStringAsync } from "expo-clipboard";

/** Copies without waiting. A failure is only logged. */
export function copyText(text: string): void {
  setStringAsync(text).catch((error: unknown) => console.warn("The text could not be copied", error));
}
