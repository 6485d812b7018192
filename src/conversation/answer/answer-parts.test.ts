import type { MessagePart, VideoConsent } from "@/chat/parts/message-part";
import { ROOT_ID, type ThreadMessage } from "@/chat/tree/message-tree";

import { pendingMedia } from "./answer-parts";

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
const usage = { totals: {}, tools: {} };
const consent: MessagePart = { type: "video-consent", consent: {} as VideoConsent };

test.each<[string, Partial<ThreadMessage>, MessagePart[], string | undefined, isWanted?: boolean]>([
  ["a step makes a picture", {}, [step("Thinking"), step("Generating image")], "image"],
  ["a media model answers", { mediaModelId: "gpt-image-2-medium", status: "LOADING" }, [], "image"],
  ["the first picture is there", {}, [step("Generating image"), image], undefined],
  ["a video waits for consent", {}, [step("Generating video"), consent], undefined],
  ["a video has been accepted", {}, [consent], "video", true],
  ["a second video waits for consent", {}, [consent, step("Generating video"), video, consent], undefined],
  ["a second video has been accepted", {}, [consent, video, consent, step("Generating video")], "video", true],
  ["the connection is lost while a video is made", { status: "ERROR" }, [consent], "video", true],
  ["an answer without its video is whole", { status: "SUCCESS", usage }, [consent], undefined, true],
  ["the answer is over", { status: "SUCCESS" }, [step("Generating image")], undefined],
  ["words are all that comes", {}, [step("Searching the web")], undefined],
])("when %s", (_when, fields, parts, awaited, isWanted = false) =>
  expect(pendingMedia({ ...message, ...fields }, parts, isWanted)).toBe(awaited),
);
