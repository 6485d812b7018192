import type { DeviceLocale } from "@/platform/device/locales";

import { deviceLanguage, interfaceLanguageForLocale } from "./device-language";

const locale = (languageTag: string): DeviceLocale => {
  const [languageCode = "", ...rest] = languageTag.split("-");
  const regionCode = rest.find((part) => part.length === 2) ?? null;
  return { languageTag, languageCode, regionCode, languageRegionCode: regionCode };
};

test.each([
  ["en-GB", "en"],
  ["pt-PT", "pt"],
  ["zh-HK", "zh-Hant"],
  ["zh-Hant-SG", "zh-Hant"],
  ["zh-Hans-TW", "zh-Hant"],
  ["zh-SG", "zh-CN"],
  ["zh", "zh-CN"],
  ["no-NO", "nb"],
  ["nb-NO", "nb"],
  ["nn-NO", undefined],
  ["tl-PH", "fil"],
  ["in-ID", "id"],
  ["", undefined],
])("%s stands for %s", (tag, language) => {
  expect(interfaceLanguageForLocale(locale(tag))).toBe(language);
});

test.each([
  [["ar-EG", "de-DE", "pt-BR"], "de"],
  [["ar-EG"], "en"],
  [[], "en"],
])("a device with %j starts in %s", (tags, language) => {
  expect(deviceLanguage(tags.map(locale))).toBe(language);
});
