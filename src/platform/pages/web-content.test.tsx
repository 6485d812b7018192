import { fireEvent, render, screen } from "@testing-library/react-native";

import { WebContent } from "./web-content";

jest.mock("react-native-webview/lib/NativeRNCWebViewModule", () => ({ __esModule: true, default: {} }));

test("a page that can't be loaded is reported, and shows no text of the package", () => {
  const onError = jest.fn();
  render(<WebContent source={{ uri: "https://example.org" }} onLoad={() => {}} onError={onError} />);
  const page = screen.UNSAFE_root.find(({ props }) => typeof props.onLoadingError === "function");
  fireEvent(page, "loadingError", {
    nativeEvent: { url: "https://example.org", code: -2, description: "net::ERR" },
    persist() {},
    isDefaultPrevented: () => false,
  });
  expect(onError).toHaveBeenCalledTimes(1);
  expect(screen.queryByText(/./)).toBeNull();
});
