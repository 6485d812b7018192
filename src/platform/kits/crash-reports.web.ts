import type { crashReports as native } from "./crash-reports";

/** A browser sends no reports, and its console shows every logged line already. */
export const crashReports: typeof native = {
  log: () => {},
  recordError: () => {},
  setAttribute: async () => {},
  setUser: async () => {},
};
