import { Text } from "react-native";
import { act, renderRouter } from "expo-router/testing-library";

import * as settings from "@/platform/settings";

import { SettingsLayout, unstable_settings } from "./settings-layout";

// Without the styles of the running app, the layout's fonts and colours are unknown.
jest.mock("./navigation-theme", () => ({ useScreenOptions: () => ({}) }));

const Page = () => <Text>A page</Text>;
const SCREENS = [
  "settings",
  "profile",
  "delete-account",
  "delete-account-details",
  "language-preferences",
  "app-language",
  "response-language",
  "shared-chats",
  "backend",
  "shared-crafts",
];
const routes = {
  index: Page,
  "(settings)/_layout": { default: SettingsLayout, unstable_settings },
  ...Object.fromEntries(SCREENS.map((name) => [`(settings)/${name}`, Page])),
};

test.each([
  { isInternal: false, shown: "/settings" },
  { isInternal: true, shown: "/backend" },
])("a link to the backend's address leads to $shown when internal is $isInternal", async ({ isInternal, shown }) => {
  jest.replaceProperty(settings, "IS_INTERNAL_BUILD", isInternal);
  const { getPathname } = renderRouter(routes, { initialUrl: "/backend" });
  await act(async () => {});
  expect(getPathname()).toBe(shown);
});
