import type { Craft, MessagePart } from "@/chat/parts/message-part";
import type { ThreadMessage } from "@/chat/tree/message-tree";

import { feedbackBody, type Feedback } from "./feedback-body";

const message = { id: "m", modelId: "gpt" } as ThreadMessage;
const feedback: Feedback = { sentiment: "negative", comment: "", message, parts: [], chatId: "c" };
const text: MessagePart = { type: "text", text: "DATA-ANALYSIS" };
const craft: MessagePart = { type: "craft", craft: {} as Craft };

test.each<[string, Partial<Feedback>]>([
  ["chat_feedback_event", {}],
  ["data_analysis_chat_feedback_event", { parts: [text] }],
  ["crafts_chat_feedback_event", { parts: [text, craft] }],
  ["project_chat_feedback_event", { parts: [craft], projectId: "p" }],
])("%s", (type, fields) => expect(feedbackBody({ ...feedback, ...fields }).type).toBe(type));

test("the answer itself tells whether its model was chosen, else the settings do", () => {
  const settings = { zephalMagic: { isEnabled: true }, webAccess: { isEnabled: true } } as Feedback["settings"];
  expect(feedbackBody(feedback)).toMatchObject({ isMagic: false, isWebAccess: false, answer: { value: [""] } });
  expect(feedbackBody({ ...feedback, settings })).toMatchObject({ isMagic: true, isWebAccess: true });
  const chosenByHand = { ...message, isMagic: false };
  expect(feedbackBody({ ...feedback, settings, message: chosenByHand })).toMatchObject({ isMagic: false });
});
