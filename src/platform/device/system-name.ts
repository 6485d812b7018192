import { Platform } from "react-native";

/** "android 36", with the API level. */
export const systemName = (): string => `android ${Platform.Version}`;
