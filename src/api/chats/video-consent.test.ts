import { refusal, serveRequests, success } from "../test-support";
import { replyToVideoConsent } from "./video-consent";

afterEach(() => jest.restoreAllMocks());

const reply = { aspectRatio: "16:9", chatId: "c", duration: 5, ircid: "i", shouldGenerateAudio: true };

test.each([
  { accepted: true, status: "SUCCESS", choices: { duration: 5, shouldGenerateAudio: true, aspectRatio: "16:9" } },
  { accepted: false, status: "DECLINED", choices: {} },
])("sends the decision on a proposed video: $status", async ({ accepted, status, choices }) => {
  const { sent } = serveRequests({ "POST /v1/thread/message": () => success(null) });
  await replyToVideoConsent(reply, accepted);
  const data = { action: "video_generation", ircid: "i", validity: "ONCE", ...choices };
  expect(sent[0]?.body).toEqual({
    chatId: "c",
    event: { id: expect.any(String), name: "VIDEO_TOOL_CONSENT", status, data },
  });
});

test("rejects when the server refuses the decision", async () => {
  serveRequests({ "POST /v1/thread/message": () => refusal(409, "RATE_LIMITED") });
  await expect(replyToVideoConsent(reply, true)).rejects.toMatchObject({ status: 409 });
});
