import { getSupportUrl } from "./support";

test("a mail to the support ends with the app's and the system's version", () => {
  const { protocol, searchParams } = new URL(getSupportUrl());
  expect(protocol).toBe("mailto:");
  expect(searchParams.get("subject")).toBe("Mobile Support");
  expect(searchParams.get("body")).toMatch(/^\n\n-{10}\nVersion: .+\nPlatform: .+$/);
});
