/*
 * Checks how the app's language is picked at start and what a later choice sets off. The i18n
 * module reads the stored choice and the device's language once, while it loads, so each test
 * calls `start` to load it again under its own conditions. The imports above the tests are types
 * only, because a real import would load the module before those conditions exist.
 */
import type * as CrashReports from "@/platform/kits/crash-reports";
import type * as Analytics from "@/utils/analytics";
import type * as Storage from "@/utils/storage";

import type * as I18n from ".";

/** Loads the i18n modules anew, as a start of the app does. */
function start({ stored, device }: { stored?: string; device: string }) {
  // Without this, the later `requireActual` would return the module already loaded, with the
  // language of the previous start.
  jest.resetModules();
  // `doMock` isn't hoisted as `mock` is, so its factory can use `device`.
  jest.doMock("@/platform/device/locales", () => ({
    deviceLocales: () => [{ languageCode: device, languageTag: device }],
  }));
  // Taken from the emptied registry, so this is the same instance that the i18n module gets below.
  // The choice must be stored before that module loads.
  const { preferences } = jest.requireActual<typeof Storage>("@/utils/storage");
  if (stored !== undefined) preferences.set("app-language", stored);
  const { crashReports } = jest.requireMock<typeof CrashReports>("@/platform/kits/crash-reports");
  // The spy has to be in place before i18n is required, since loading it already reports the
  // language.
  const setAttribute = jest.spyOn(crashReports, "setAttribute");
  const track = jest.spyOn(jest.requireActual<typeof Analytics>("@/utils/analytics").analytics, "track");
  return { ...jest.requireActual<typeof I18n>("."), preferences, setAttribute, track };
}

// "tlh" is no interface language and "" is no choice, so both give way to the device's language.
test.each([
  { stored: undefined, device: "de", language: "de" },
  { stored: "es", device: "de", language: "es" },
  { stored: "tlh", device: "de", language: "de" },
  { stored: "", device: "de", language: "de" },
])("starts in $language when $stored was chosen on a device in $device", ({ stored, device, language }) => {
  const { i18n, preferences, setAttribute } = start({ stored, device });
  expect(i18n.language).toBe(language);
  expect(setAttribute.mock.calls).toEqual([["locale", language]]);
  // Starting only reads the choice: an unusable one is neither removed nor replaced.
  expect(preferences.getString("app-language")).toBe(stored);
});

test("a choice is stored, announced and tracked, even if it is the current language", () => {
  const { setAppLanguage, chosenLanguage, t, i18n, preferences, setAttribute, track } = start({ device: "en" });
  const made = t("common.cancel");
  const changed = jest.fn();
  i18n.subscribe(changed);

  setAppLanguage("de");
  setAppLanguage("de");

  expect([made, t("common.cancel")]).toEqual(["Cancel", "Abbrechen"]);
  expect(preferences.getString("app-language")).toBe("de");
  expect(chosenLanguage()).toBe("de");
  expect(setAttribute).toHaveBeenLastCalledWith("locale", "de");
  // The second call sets the language that is already current, yet listeners hear of it, as
  // nothing compares the two.
  expect(changed).toHaveBeenCalledTimes(2);
  expect(track.mock.calls).toEqual([
    [{ name: "language_switch", parameters: { language: "de" } }],
    [{ name: "language_switch", parameters: { language: "de" } }],
  ]);
});

test("the types know every text and its placeholders", () => {
  const { t } = start({ device: "en" });
  // @ts-expect-error There is no such text.
  expect(t("common.abort")).toBe("Abort");
  // @ts-expect-error The text holds a time.
  expect(t("auth.resendIn")).toBe("Resend in ");
  // @ts-expect-error A family of plural forms depends on a count.
  t("usage.left", { time: "1:00" });
});
