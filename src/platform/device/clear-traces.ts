import { Paths } from "expo-file-system";
import { TurboModuleRegistry, type TurboModule } from "react-native";

type WebPages = TurboModule & { clearWebData: () => void };

/**
 * Removes what the phone keeps for the app beside its own storage: pictures, downloads and photos taken; cookies and
 * whatever else web pages have stored.
 */
export function clearTraces(): void {
  attempt(() => Paths.cache.list().forEach((entry) => attempt(() => entry.delete())));
  attempt(() => TurboModuleRegistry.getEnforcing<WebPages>("RNCWebViewModule").clearWebData());
}

/** Nothing here may keep anybody from signing out. */
function attempt(step: () => void): void {
  try {
    step();
  } catch (error) {
    console.warn("A trace could not be cleared", error);
  }
}
