/*
 * Renders a web page view with and without a web view on the phone, which a fake native module
 * reports. Both failures must reach `onError` exactly once and leave nothing to read on the
 * screen.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";
import { NativeModules } from "react-native";

import { WebContent } from "./web-content";

jest.mock("react-native-webview/lib/NativeRNCWebViewModule", () => ({ __esModule: true, default: {} }));

function open(hasWebView: boolean) {
  NativeModules.RNCWebViewModule = { hasWebView: () => hasWebView };
  const onError = jest.fn();
  render(<WebContent source={{ uri: "https://example.org" }} onLoad={() => {}} onError={onError} />);
  return onError;
}

test("a page that can't be loaded is reported, and shows no text of the package", () => {
  const onError = open(true);
  // Found by its handler, since the page has no text to search for. The event below then calls
  // that handler.
  const page = screen.UNSAFE_root.find(({ props }) => typeof props.onLoadingError === "function");
  fireEvent(page, "loadingError", {
    nativeEvent: { url: "https://example.org", code: -2, description: "net::ERR" },
    persist() {},
    isDefaultPrevented: () => false,
  });
  expect(onError).toHaveBeenCalledTimes(1);
  // The pattern matches any text of at least one character, so an error message shown by the
  // package would fail the test.
  expect(screen.queryByText(/./)).toBeNull();
});

test("a phone without a web view is reported, too, and creates no page", () => {
  expect(open(false)).toHaveBeenCalledTimes(1);
  expect(screen.toJSON()).toBeNull();
});
