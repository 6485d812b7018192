import { getLocales, useLocales } from "expo-localization";

/** One of the device's preferred languages. */
export type DeviceLocale = {
  /** "zh" */
  languageCode: string | null;
  /** "zh-Hant-TW" */
  languageTag: string;
  /** "TW" */
  regionCode: string | null;
  languageRegionCode: string | null;
};

/** In the user's order of preference. */
export const deviceLocales = (): DeviceLocale[] => getLocales();

/** The same for a view, which is drawn again when the device's settings change. */
export const useDeviceLocales = (): DeviceLocale[] => useLocales();
