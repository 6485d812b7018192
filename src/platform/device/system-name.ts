import { Platform } from "react-native";

/** "android 36", by the number of its interfaces rather than its release. */
export const systemName = (): string => `android ${Platform.Version}`;
