/*
 * Taps the send button twice and checks whether the second tap stops the answer. The session is a
 * real one, so the button follows the real store, but its `send` and `stop` are replaced by mocks.
 */
import { QueryClient } from "@tanstack/react-query";
import { act, fireEvent, render, screen } from "@testing-library/react-native";

import { ChatProvider } from "@/chat/store/chat-provider";
import { openChat } from "@/chat/turn/open-chat";

import { ComposerSendButton } from "./send-button";

jest.mock("@/platform/speech", () => ({}));

// The wait between the taps is simulated, so the test doesn't take that long.
beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

// Only a touch gets a grace period: 250 ms after sending it is ignored, while a click counts after
// just 50 ms.
test.each([
  { name: "the second tap of a hurried finger doesn't stop", pointerType: "touch", wait: 250, stops: 0 },
  { name: "a later tap stops", pointerType: "touch", wait: 800, stops: 1 },
  { name: "a click stops at once", pointerType: "mouse", wait: 50, stops: 1 },
])("$name the answer", ({ pointerType, wait, stops }) => {
  const session = openChat({ newId: "chat", queryClient: new QueryClient(), streamChat: jest.fn() });
  // The mock marks the answer as running, which turns the button into a stop button before the
  // second tap.
  const [send, stop] = [jest.fn(() => session.chatStore.getState().setGenerating(true)), jest.fn()];
  session.chatStore.getState().setInput("Hello");
  render(
    <ChatProvider chat={{ ...session, send, stop }}>
      <ComposerSendButton />
    </ChatProvider>,
  );
  const press = () => fireEvent.press(screen.getByRole("button"), { nativeEvent: { pointerType } });
  press();
  act(() => jest.advanceTimersByTime(wait));
  press();
  // Holds in every case: an ignored second tap must not send again either.
  expect(send).toHaveBeenCalledTimes(1);
  expect(stop).toHaveBeenCalledTimes(stops);
});
