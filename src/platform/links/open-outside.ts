import { openURL } from "expo-linking";

/** Leaves a page to the app that the system has for it, such as the store for its listings. */
export function openOutside(address: string): void {
  openURL(address).catch((error: unknown) => console.warn("Nothing opens the address", error));
}
