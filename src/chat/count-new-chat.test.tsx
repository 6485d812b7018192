/*
 * Runs the counting hook against served settings in which magic is off. The current chat is set by
 * hand before each call, to stand for the chat that the user leaves. The requests sent and the
 * stored count show what each call did.
 */
import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { act, renderHook } from "@testing-library/react-native";
import type { PropsWithChildren } from "react";

import { serveRequests, success } from "@/api/test-support";
import { useMagic } from "@/models/magic";

import { useCountNewChatForMagic } from "./count-new-chat";
import { useCurrentChat } from "./store/current-chat";

jest.mock("expo-router", () => ({
  useNavigationContainerRef: () => ({
    // The focused route is always "index" without params, so only the current chat decides whether
    // the screen is empty.
    getRootState: () => ({ routes: [{ name: "__root", state: { index: 0, routes: [{ name: "index" }] } }] }),
  }),
}));

const settle = () => act(() => jest.advanceTimersByTimeAsync(50));

beforeEach(() => void jest.useFakeTimers());

test("the third new chat without magic switches it on; one that follows an untouched chat is none", async () => {
  const { sent } = serveRequests({
    "GET /v2/user/settings": () => success({ zephalMagic: { isEnabled: false } }),
    "POST /v2/user/settings": ({ body }) => success(body),
  });
  const client = new QueryClient();
  const wrapper = ({ children }: PropsWithChildren) => (
    <QueryClientProvider client={client}>{children}</QueryClientProvider>
  );
  const { result: countNewChat } = renderHook(useCountNewChatForMagic, { wrapper });
  // The settings must have arrived first, since nothing is counted before that.
  await settle();
  const changes = () => sent.filter(({ method }) => method === "POST").map(({ body }) => body);
  // The calls with undefined leave an empty chat and are skipped; "a" makes the count 1 and "b"
  // makes it 2.
  for (const chatId of [undefined, "a", undefined, "b", undefined]) {
    useCurrentChat.setState({ chatId });
    // Read from the ref at each call, to get the function of the latest render.
    act(() => countNewChat.current());
  }
  expect(useMagic.getState().offNewChats).toBe(2);
  expect(changes()).toEqual([]);

  // The third counted chat sends the change and sets the count back to 0.
  useCurrentChat.setState({ chatId: "c" });
  act(() => countNewChat.current());
  await settle();
  expect(changes()).toEqual([{ zephalMagic: { isEnabled: true } }]);
  expect(useMagic.getState().offNewChats).toBe(0);
});
