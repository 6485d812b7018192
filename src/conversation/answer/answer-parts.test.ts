import type { MessagePart, VideoConsent } from "@/chat/parts/message-part";
import { ROOT_ID, type ThreadMessage } from "@/chat/tree/message-tree";
import type { VideoProposals, VideoProposalState } from "@/chat/turn/video-proposals";
import { BlockReader } from "@/markdown/parser/block-reader";

import { answerSteps, hasCopyText, pendingMedia } from "./answer-parts";

const message: ThreadMessage = {
  id: "a",
  role: "assistant",
  parentId: ROOT_ID,
  timestamp: 0,
  parts: [],
  status: "STREAMING",
};
const step = (name: string): MessagePart => ({ type: "progress", steps: [{ name, tags: [], values: [] }] });
const image: MessagePart = { type: "image", url: "https://a.example/a.png" };
const video: MessagePart = { type: "video", url: "https://a.example/a.mp4" };
const consent: MessagePart = { type: "video-consent", consent: { ircid: "1" } as VideoConsent };

const asked = (...states: VideoProposalState[]): VideoProposals => ({
  proposals: states.map((state) => ({ state, consent: { ircid: "1" } as VideoConsent, aspectRatio: "9:16" })),
  isUnfinished: false,
});

test.each<[string, Partial<ThreadMessage>, MessagePart[], VideoProposalState[], awaited: string]>([
  ["a step makes a picture", {}, [step("Thinking"), step("Generating image")], [], "image"],
  ["a media model answers", { mediaModelId: "gpt-image-2-medium", status: "LOADING" }, [], [], "image"],
  ["the first picture is there", {}, [step("Generating image"), image], [], ""],
  ["a video waits for consent", {}, [step("Generating video"), consent], ["asked"], ""],
  ["a video has been accepted", {}, [consent], ["accepted"], "video 9:16"],
  ["two videos are made", {}, [consent, consent], ["making", "making"], "video 9:16, video 9:16"],
  ["the connection is lost while a video is made", { status: "ERROR" }, [consent], ["making"], "video 9:16"],
  ["the answer is over", { status: "SUCCESS" }, [step("Generating image")], [], ""],
  ["the answer is only text", {}, [step("Searching the web")], [], ""],
])("when %s", (_when, fields, parts, states, awaited) => {
  const pending = pendingMedia({ ...message, ...fields }, parts, asked(...states));
  expect(pending.map(({ kind, aspectRatio = "" }) => `${kind} ${aspectRatio}`.trim()).join(", ")).toBe(awaited);
});

test.each<[string, Partial<ThreadMessage>, MessagePart[], VideoProposalState[], video?: string]>([
  ["is still being made", {}, [step("Generating video")], ["making"], "making"],
  ["is made without a question", {}, [step("Generating video")], [], "making"],
  ["was stopped", { status: "SUCCESS" }, [step("Generating video")], ["gone"], "missing"],
  ["is there", {}, [step("Generating video"), video], ["made"], "made"],
  ["it isn't about", {}, [step("Searching the web"), video], ["made"], undefined],
])("a step with a video that %s", (_name, fields, parts, states, outcome) => {
  const [step] = answerSteps({ ...message, ...fields }, parts, { from: 0, to: 1 }, asked(...states));
  expect(step!.video).toBe(outcome);
});

test("whether an answer can be copied is known after its first line with content", () => {
  const addLine = jest.spyOn(BlockReader.prototype, "addLine");
  expect(hasCopyText([{ type: "text", text: "[citation: x]\n" + "The tide\n".repeat(1000) }])).toBe(true);
  expect(addLine).toHaveBeenCalledTimes(2);
  expect(hasCopyText([{ type: "text", text: "[citation: x]\n</sup>" }])).toBe(false);
});
