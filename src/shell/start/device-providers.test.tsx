import { render } from "@testing-library/react-native";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { Uniwind } from "uniwind";

import { DeviceProviders } from "./device-providers";

test("the safe areas are set before the first frame", () => {
  const updateInsets = jest.spyOn(Uniwind, "updateInsets");
  const insets = { top: 24, right: 0, bottom: 48, left: 0 };
  render(
    <SafeAreaProvider initialMetrics={{ insets, frame: { x: 0, y: 0, width: 360, height: 800 } }}>
      <DeviceProviders>{null}</DeviceProviders>
    </SafeAreaProvider>,
  );
  expect(updateInsets).toHaveBeenLastCalledWith(insets);
});
