/*
 * Checks that a stored choice of server counts in an internal build and is ignored in a public
 * one.
 */
import * as storage from "@/utils/storage";

const chosen = "https://staging.test/api";

test.each([
  { build: "an internal build", isInternal: true, address: chosen },
  { build: "a public build", isInternal: false, address: "https://zephal.test/api" },
])("another server that was chosen before is used in $build", ({ isInternal, address }) => {
  // Stored before the module loads, in the form in which the store keeps its state.
  storage.preferences.set("backend", JSON.stringify({ state: { url: chosen }, version: 1 }));
  // A fresh module registry per case lets `server-url` load again with that case's settings. It is
  // handed the storage filled above, not a new one.
  jest.isolateModules(() => {
    jest.doMock("@/utils/storage", () => storage);
    jest.doMock("@/platform/settings", () => ({
      IS_INTERNAL_BUILD: isInternal,
      VEXOR_BASE_URL: "https://zephal.test/api",
    }));
    const { getVexorBaseUrl, useBackend } = jest.requireActual<typeof import("./server-url")>("./server-url");
    expect(getVexorBaseUrl()).toBe(address);
    useBackend.getState().setUrl(null);
    expect(getVexorBaseUrl()).toBe("https://zephal.test/api");
  });
});
