import { Slot } from "expo-router";
import { act, fireEvent, renderRouter, screen } from "expo-router/testing-library";
import { Text } from "react-native";

import { logger } from "@/utils/logger";
import { queryStorage } from "@/utils/storage";

import { ErrorBoundary } from "./failure";

test("a screen that fails to draw is reported and can be tried again", async () => {
  jest.spyOn(console, "error").mockImplementation(() => {});
  const report = jest.spyOn(logger, "error").mockImplementation(() => {});
  const failure = new Error("a fault");
  let isBroken = true;
  const Home = () => {
    if (isBroken) throw failure;
    return <Text>Home</Text>;
  };
  renderRouter({ _layout: { default: () => <Slot />, ErrorBoundary }, index: Home });
  screen.getByText("Something went wrong");
  expect(report).toHaveBeenCalledWith(failure, "ERROR/APP/RENDER_FAILED");

  queryStorage.set("client", "what can't be drawn");
  isBroken = false;
  await act(async () => void fireEvent.press(screen.getByRole("button", { name: "Try again" })));
  screen.getByText("Home");
  expect(queryStorage.getAllKeys()).toEqual([]);
});
