import { getApp } from "@react-native-firebase/app";
import { getToken, initializeAppCheck, type AppCheck } from "@react-native-firebase/app-check";

import { FIREBASE_AUTH_EMULATOR_URL } from "../settings";

let appCheck: AppCheck | undefined;

/**
 * A token that proves to the server that the request comes from the genuine app on a genuine device. Null with an
 * emulated Firebase, which has no such tokens; rejects when Firebase refuses one.
 */
export async function getAppCheckToken(): Promise<string | null> {
  if (FIREBASE_AUTH_EMULATOR_URL) return null;
  appCheck ??= initializeAppCheck(getApp(), {
    provider: { providerOptions: { android: { provider: __DEV__ ? "debug" : "playIntegrity" } } },
    isTokenAutoRefreshEnabled: true,
  });
  return (await getToken(appCheck)).token;
}
