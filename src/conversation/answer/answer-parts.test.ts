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
const consent: MessagePart = { type: "video-consent", consent: {} as VideoConsent };

test.each<[string, Partial<ThreadMessage>, MessagePart[], string | undefined, isAccepted?: boolean]>([
  ["a step makes a picture", {}, [step("Thinking"), step("Generating image")], "image"],
  ["a media model answers", { mediaModelId: "gpt-image-2-medium", status: "LOADING" }, [], "image"],
  ["the first picture is there", {}, [step("Generating image"), image], undefined],
  ["a video waits for consent", {}, [step("Generating video"), consent], undefined],
  ["a video has been accepted", {}, [consent], "video", true],
  ["the answer is over", { status: "SUCCESS" }, [step("Generating image")], undefined],
  ["words are all that comes", {}, [step("Searching the web")], undefined],
])("when %s", (_when, fields, parts, awaited, isAccepted = false) =>
  expect(pendingMedia({ ...message, ...fields }, parts, isAccepted)).toBe(awaited),
);
