import { Linking } from "react-native";

/** Opens the app's page in the system's settings; null in a browser, which has none. */
export const openAppSettings: (() => void) | null = () => void Linking.openSettings();
