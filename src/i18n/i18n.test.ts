import { i18n, t } from ".";

test("x", () => {
  expect(t("common.cancel")).toBe("Cancel");
  expect(t("usage.left", { count: 1200 })).toBe("1,200 left");
  expect(i18n.language).toBe("en");
});
