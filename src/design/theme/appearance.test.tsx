import { act, renderHook } from "@testing-library/react-native";
import { Appearance } from "react-native";

import { analytics } from "@/utils/analytics";
import { preferences } from "@/utils/storage";

test("the stored choice is in force before anything is drawn, and a new one at once", () => {
  jest.spyOn(Appearance, "setColorScheme").mockImplementation(() => undefined);
  const track = jest.spyOn(analytics, "track");
  preferences.set("appearance", JSON.stringify({ state: { appearance: "dark" }, version: 1 }));

  const { useAppearance, useAppColorScheme } = jest.requireActual<typeof import("./appearance")>("./appearance");
  const { result } = renderHook(useAppColorScheme);
  expect(result.current).toBe("dark");
  expect(track).not.toHaveBeenCalled();

  act(() => useAppearance.getState().setAppearance("light"));
  expect(result.current).toBe("light");
  expect(track.mock.calls).toEqual([[{ name: "toggle_theme", parameters: { theme: "light" } }]]);
  expect(preferences.getString("appearance")).toContain('"light"');
});
