/*
 * Runs the video proposal card against the consent state behind it, with the reply to the server
 * mocked. The tests render the card in a chat opened for them, use its controls or move a fake
 * clock, and then check what is shown, what was sent or which state the proposal has reached. That
 * state is kept by ircid outside the rendered tree, so every test uses ids of its own.
 */
import { QueryClient } from "@tanstack/react-query";
import { act, fireEvent, render, renderHook, screen } from "@testing-library/react-native";

import { replyToVideoConsent } from "@/api/chats";
import { ServiceError } from "@/api/errors";
import type { VideoConsent } from "@/chat/parts/message-part";
import { ChatProvider } from "@/chat/store/chat-provider";
import { ROOT_ID, type ThreadMessage } from "@/chat/tree/message-tree";
import { useVideoProposals } from "@/chat/turn/video-consents";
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

const ANSWER: ThreadMessage = {
  id: "answer",
  parentId: ROOT_ID,
  role: "assistant",
  status: "STREAMING",
  timestamp: NOW,
  parts: [],
};

const useQuestion = (consent: VideoConsent) =>
  useVideoProposals(ANSWER, [{ type: "video-consent", consent }]).proposals[0]!;

/**
 * Reads the state in a second render without a ChatProvider, so it shows what is stored for the
 * ircid, not what the card holds.
 */
const questionOf = (ircid: string) => {
  const { state, aspectRatio } = renderHook(() => useQuestion(proposal(ircid))).result.current;
  return { state, aspectRatio };
};

/**
 * Leaves out the card in states such as "making" and "gone". Comparing with each state by name
 * also lets TypeScript narrow `state` to what the card accepts.
 */
function Card({ consent }: { consent: VideoConsent }) {
  const { state } = useQuestion(consent);
  const isShown = state === "asked" || state === "accepted" || state === "declined" || state === "timedOut";
  return isShown && <VideoConsentCard consent={consent} state={state} />;
}

function show(consent: VideoConsent) {
  const chat = openChat({ newId: "chat", queryClient: new QueryClient(), streamChat: jest.fn() });
  render(
    <ChatProvider chat={chat}>
      <Card consent={consent} />
    </ChatProvider>,
  );
  return chat;
}
const press = (name: string) => fireEvent.press(screen.getByRole("button", { name }));
/**
 * The async variant lets promises settle between timers, so `wait(0)` is enough for a mocked reply
 * to arrive.
 */
const wait = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

beforeEach(() => {
  // The clock starts at the proposals' timestamp, so each has its full 60 seconds left.
  jest.useFakeTimers({ now: NOW });
  jest.mocked(replyToVideoConsent).mockReset().mockResolvedValue();
});

test("what was chosen is sent once, and the card shows it for five seconds", async () => {
  show(proposal("accepted"));
  fireEvent.changeText(screen.getByDisplayValue(PROMPT), `${PROMPT} `);
  press("Duration: 5s");
  press("8s");
  press("Aspect ratio: 16:9");
  press("9:16");
  fireEvent.press(screen.getByRole("switch", { name: "Generate audio" }));
  // 8 seconds at 6 credits with sound make 48; without sound it would be 8 × 4 = 32.
  expect(screen.getByLabelText("Cost: 48")).toBeOnTheScreen();

  const generate = screen.getByRole("button", { name: "Generate video" });
  fireEvent.press(generate);
  // The second press must not send another reply: exactly one call is expected below.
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

  // 4900 + 200 ms is just past the five seconds, when the proposal moves on to "making" and the
  // card goes.
  await wait(200);
  expect(screen.queryByRole("button")).toBeNull();
  expect(questionOf("accepted")).toEqual({ state: "making", aspectRatio: "9:16" });
});

test("when the reply fails, the card can be used again, and gives the reason", async () => {
  show(proposal("refused"));
  jest.mocked(replyToVideoConsent).mockRejectedValue(new ServiceError("Try later", 500));
  press("Generate video");
  await wait(0);
  expect(screen.getByText("Something went wrong. Please try again.")).toBeOnTheScreen();
  // Longer than the five seconds after which an accepted card goes, so a failed reply must not
  // lead there later.
  await wait(6000);
  expect(screen.getByRole("button", { name: "Generate video" })).toBeEnabled();
  // `toEqual` ignores undefined properties, so this also holds with an `aspectRatio` that is
  // undefined.
  expect(questionOf("refused")).toEqual({ state: "asked" });
});

test.each(["Generate video", "Cancel"])(
  "after %s, the card shows what the server has been told before",
  async (button) => {
    // The button's name is part of the id, so that the two runs don't share state.
    const ircid = `answered elsewhere, ${button}`;
    const chat = show(proposal(ircid));
    // Queries fail too, so the outcome can't depend on fetched data.
    jest.spyOn(chat.queryClient, "fetchQuery").mockRejectedValue(new Error("Offline"));
    jest.mocked(replyToVideoConsent).mockRejectedValue(new ServiceError("No such question", 404));
    press(button);
    // Checked before the reply has arrived: pressing Cancel alone must not claim that the video is
    // cancelled.
    expect(screen.queryByText("Video generation cancelled.")).toBeNull();
    await wait(0);
    expect(questionOf(ircid)).toEqual({ state: "making" });
  },
);

test("stopping the answer declines what it proposes, and waits no longer for what was accepted", async () => {
  const chat = show(proposal("wanted"));
  press("Generate video");
  chat.streamingStore.flush([
    { type: "video-consent", consent: proposal("wanted") },
    { type: "video-consent", consent: proposal("unanswered") },
  ]);
  act(() => chat.stop());
  // "wanted" was accepted before the stop and must not be declined as well.
  expect(jest.mocked(replyToVideoConsent).mock.calls.map(([{ ircid }, isAccepted]) => [ircid, isAccepted])).toEqual([
    ["wanted", true],
    ["unanswered", false],
  ]);
  await wait(2000);
  expect([questionOf("wanted").state, questionOf("unanswered").state]).toEqual(["gone", "gone"]);
});

test("a proposal times out", async () => {
  show(proposal("late"));
  // 59 of the 60 seconds leave 0:01; the next one ends the time.
  await wait(59_000);
  expect(screen.getByLabelText("Time left: 0:01")).toBeOnTheScreen();
  await wait(1000);
  expect(screen.getByRole("button", { name: "Timed out" })).toBeDisabled();
  expect(screen.getByRole("button", { name: "Cancel" })).toBeDisabled();
});
