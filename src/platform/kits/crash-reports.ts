import { getCrashlytics, log, recordError, setAttribute, setUserId } from "@react-native-firebase/crashlytics";

/** Adds to the crash reports what happened before a crash, and the state of the app. */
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
