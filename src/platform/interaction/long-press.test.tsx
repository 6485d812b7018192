/*
 * Checks that the touch's own times decide between press and hold, even when the event arrives as
 * a press.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";
import { Pressable } from "react-native";

import { longPressable } from "./long-press";

test.each([
  { held: 100, called: "press" },
  { held: 600, called: "hold" },
])("a touch of $held ms that a busy phone handles late is a $called", ({ held, called }) => {
  const calls: string[] = [];
  render(
    <Pressable
      testID="row"
      {...longPressable({ onPress: () => calls.push("press"), onHold: () => calls.push("hold") })}
    />,
  );
  // Identifier "0" selects the first entry of `touchBank`. From 5000 to 5600 is 600 ms, over the
  // limit of 500, so `onHold` runs.
  fireEvent.press(screen.getByTestId("row"), {
    nativeEvent: { identifier: "0" },
    touchHistory: { touchBank: [{ startTimeStamp: 5000, currentTimeStamp: 5000 + held }] },
  });
  expect(calls).toEqual([called]);
});
