import { mergeSettings } from "./user-settings";

test("settings merge one level deep", () => {
  const current = { focusMode: { isEnabled: true, mode: "ACADEMIC" }, aiModel: "luna" };
  expect(mergeSettings(current, { focusMode: { isEnabled: false }, aiLanguage: "CZECH" })).toEqual({
    focusMode: { isEnabled: false, mode: "ACADEMIC" },
    aiModel: "luna",
    aiLanguage: "CZECH",
  });
  expect(current.focusMode.isEnabled).toBe(true);
});
