import { openURL } from "expo-linking";

/** Opens an address in the app that the system has for it, such as the store for the app's page there. */
export function openOutside(address: string): void {
  openURL(address).catch((error: unknown) => console.warn("Nothing opens the address", error));
}
