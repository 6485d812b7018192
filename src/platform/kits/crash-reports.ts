import { getCrashlytics, log, recordError, setAttribute, setUserId } from "@react-native-firebase/crashlytics";

/** The crash reports of this device: what led up to a failure, and in which state the app was. */
export const crashReports = {
  log: (line: string): void => log(getCrashlytics(), line),
  recordError: (error: Error, name: string): void => recordError(getCrashlytics(), error, name),
  setAttribute: async (key: string, value: string): Promise<void> => {
    await setAttribute(getCrashlytics(), key, value);
  },
  setUser: async (user: string): Promise<void> => {
    await setUserId(getCrashlytics(), user);
  },
};
