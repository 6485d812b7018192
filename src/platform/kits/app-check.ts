import { getApp } from "@react-native-firebase/app";
import { getToken, initializeAppCheck, type AppCheck } from "@react-native-firebase/app-check";

import { FIREBASE_AUTH_EMULATOR_URL } from "../settings";

let appCheck: AppCheck | undefined;

/**
 * A fresh proof that a genuine app on a genuine device asks. Null where no attestation exists, as beside an emulator;
 * rejects when it fails.
 */
export async function getAppCheckToken(): Promise<string | null> {
  if (FIREBASE_AUTH_EMULATOR_URL) return null;
  appCheck ??= initializeAppCheck(getApp(), {
    provider: { providerOptions: { android: { provider: __DEV__ ? "debug" : "playIntegrity" } } },
    isTokenAutoRefreshEnabled: true,
  });
  return (await getToken(appCheck)).token;
}
