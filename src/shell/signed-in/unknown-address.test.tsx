import { router, Stack } from "expo-router";
import { act, renderRouter } from "expo-router/testing-library";
import { Text } from "react-native";

import { UnknownAddress } from "./unknown-address";

test("a link to an unknown address shows the home screen, and doesn't open a second one", async () => {
  const layout = { default: () => <Stack />, unstable_settings: { anchor: "index" } };
  const { getPathname } = renderRouter(
    { _layout: layout, index: () => <Text>Home</Text>, "+not-found": UnknownAddress },
    { initialUrl: "/no/such/page" },
  );
  await act(async () => {});
  expect(getPathname()).toBe("/");
  expect(router.canGoBack()).toBe(false);
});
