import { QueryClient } from "@tanstack/react-query";
import { act, fireEvent, render, renderHook, screen } from "@testing-library/react-native";

import { replyToVideoConsent } from "@/api/chats";
import { ServiceError } from "@/api/errors";
import type { VideoConsent } from "@/chat/parts/message-part";
import { ChatProvider } from "@/chat/store/chat-provider";
import {
  awaitStoredVideo,
  useAcceptedVideoAspectRatio,
  useIsVideoWanted,
  useVideoConsentStatus,
  type VideoConsentStatus,
} from "@/chat/turn/consent-answers";
import { openChat } from "@/chat/turn/open-chat";

import { VideoConsentCard } from "./video-consent-card";

jest.mock("@/api/chats", () => ({ replyToVideoConsent: jest.fn() }));

const NOW = 1_800_000_000_000;
const PROMPT = "A calm sea at sunset, seen from a low cliff";
const proposal = (ircid: string): VideoConsent => ({
  ircid,
  prompt: PROMPT,
  defaultDuration: 5,
  durations: [5, 8],
  defaultAspectRatio: "16:9",
  aspectRatios: ["16:9", "9:16"],
  supportsAudio: true,
  creditCostWithAudio: 6,
  creditCostWithoutAudio: 4,
  timeout: 60_000,
  timestamp: NOW,
});

const acceptedShape = (ircid: string) => renderHook(() => useAcceptedVideoAspectRatio(ircid)).result.current;

const statusOf = (ircid: string): VideoConsentStatus => renderHook(() => useVideoConsentStatus(ircid)).result.current;

function show(consent: VideoConsent) {
  const chat = openChat({ newId: "chat", queryClient: new QueryClient(), streamChat: jest.fn() });
  render(
    <ChatProvider chat={chat}>
      <VideoConsentCard consent={consent} />
    </ChatProvider>,
  );
  return chat;
}
const press = (name: string) => fireEvent.press(screen.getByRole("button", { name }));
const wait = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

beforeEach(() => {
  jest.useFakeTimers({ now: NOW });
  jest.mocked(replyToVideoConsent).mockReset().mockResolvedValue();
});
afterEach(() => jest.useRealTimers());

test("what was chosen is sent once, and the card tells it for five seconds", async () => {
  show(proposal("accepted"));
  fireEvent.changeText(screen.getByDisplayValue(PROMPT), `${PROMPT} `);
  press("Duration: 5s");
  press("8s");
  press("Aspect ratio: 16:9");
  press("9:16");
  fireEvent.press(screen.getByRole("switch", { name: "Generate audio" }));
  expect(screen.getByText("48")).toBeOnTheScreen();

  const generate = screen.getByRole("button", { name: "Generate video" });
  fireEvent.press(generate);
  fireEvent.press(generate);
  await wait(4900);
  expect(jest.mocked(replyToVideoConsent).mock.calls).toEqual([
    [
      {
        aspectRatio: "9:16",
        chatId: "chat",
        duration: 8,
        ircid: "accepted",
        shouldGenerateAudio: true,
        editedPrompt: `${PROMPT} `,
      },
      true,
    ],
  ]);
  expect(screen.getByRole("button", { name: "Generating" })).toBeDisabled();

  await wait(200);
  expect(statusOf("accepted")).toBe("hidden");
  expect(acceptedShape("accepted")).toBe("9:16");
});

test("a refused answer opens the card again, with the reason", async () => {
  show(proposal("refused"));
  jest.mocked(replyToVideoConsent).mockRejectedValue(new ServiceError("Try later", 500));
  press("Generate video");
  await wait(0);
  expect(screen.getByText("Something went wrong. Please try again.")).toBeOnTheScreen();
  await wait(6000);
  expect(screen.getByRole("button", { name: "Generate video" })).toBeEnabled();
  expect(acceptedShape("refused")).toBeUndefined();
});

test("a question that the service no longer has is over", async () => {
  const chat = show(proposal("answered elsewhere"));
  jest.spyOn(chat.queryClient, "fetchQuery").mockRejectedValue(new Error("Offline"));
  jest.mocked(replyToVideoConsent).mockRejectedValue(new ServiceError("No such question", 404));
  press("Generate video");
  await wait(0);
  expect(statusOf("answered elsewhere")).toBe("hidden");
});

test("stopping the answer declines what it proposes, and waits no longer for what was accepted", async () => {
  const chat = show(proposal("wanted"));
  press("Generate video");
  chat.streamingStore.flush([
    { type: "video-consent", consent: proposal("wanted") },
    { type: "video-consent", consent: proposal("unanswered") },
  ]);
  act(() => chat.stop());
  expect(jest.mocked(replyToVideoConsent).mock.calls.map(([{ ircid }, isAccepted]) => [ircid, isAccepted])).toEqual([
    ["wanted", true],
    ["unanswered", false],
  ]);
  expect(renderHook(() => useIsVideoWanted("wanted")).result.current).toBe(false);
});

test("a video whose stream has ended is asked for every few seconds, and given up in the end", async () => {
  const chat = show(proposal("never made"));
  press("Generate video");
  await wait(0);
  const ask = jest.spyOn(chat.queryClient, "fetchQuery").mockRejectedValue(new Error("Offline"));
  const leave = awaitStoredVideo(chat, proposal("never made"));
  await wait(12_000);
  expect(ask).toHaveBeenCalledTimes(3);
  expect(renderHook(() => useIsVideoWanted("never made")).result.current).toBe(true);
  await wait(15 * 60_000);
  expect(renderHook(() => useIsVideoWanted("never made")).result.current).toBe(false);
  leave();
});

test("a proposal runs out", async () => {
  show(proposal("late"));
  await wait(59_000);
  expect(screen.getByText("0:01")).toBeOnTheScreen();
  await wait(1000);
  expect(screen.getByRole("button", { name: "Timed out" })).toBeDisabled();
  expect(screen.getByRole("button", { name: "Cancel" })).toBeDisabled();
});
