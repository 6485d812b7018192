import { Paths } from "expo-file-system";
import { TurboModuleRegistry, type TurboModule } from "react-native";

type WebPages = TurboModule & { clearWebData: () => void };

/**
 * Removes the user's data outside the app's own storage: cached images, downloads and photos taken, and the cookies and
 * storage of web pages.
 */
export function clearCachedData(): void {
  attempt(() => Paths.cache.list().forEach((entry) => attempt(() => entry.delete())));
  attempt(() => TurboModuleRegistry.getEnforcing<WebPages>("RNCWebViewModule").clearWebData());
}

/** An error here must not stop the sign-out. */
function attempt(step: () => void): void {
  try {
    step();
  } catch (error) {
    console.warn("Cached data could not be cleared", error);
  }
}
