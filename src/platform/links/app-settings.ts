import { Linking } from "react-native";

/** Opens the app's own page of the system's settings; null where there is none. */
export const openAppSettings: (() => void) | null = () => void Linking.openSettings();
