/*
 * Checks the states that readVideoQuestions gives to the video questions of an answer, for
 * combinations of parts, stored answers, message and time. Rows state only what differs from a
 * streaming answer with one unanswered question at minute 1. The states come back in the order of
 * the questions and are compared as one string. A second table checks isUnfinished for different
 * ways in which the stream can end.
 */
import type { MessagePart, VideoConsent } from "../parts/message-part";
import { ROOT_ID, type ThreadMessage } from "../tree/message-tree";
import { readVideoQuestions, type ConsentAnswer } from "./video-questions";

const MINUTE = 60_000;
/**
 * The rows override fields of this message, so a row without a message tests an answer that is
 * still streaming.
 */
const answering: ThreadMessage = {
  id: "a",
  role: "assistant",
  parentId: ROOT_ID,
  timestamp: 0,
  parts: [],
  status: "STREAMING",
};
const lost: Partial<ThreadMessage> = { status: "ERROR", error: { message: "Connection lost." } };
/**
 * Differs from a lost connection by the error type: with it an accepted video is expected to be
 * "refused", without it the video stays "making".
 */
const refused: Partial<ThreadMessage> = { status: "ERROR", error: { message: "No.", type: "REFUSED" } };
const whole: Partial<ThreadMessage> = { status: "SUCCESS", usage: { totals: {}, tools: {} } };

/**
 * Asked at time 0 with a timeout of 5 minutes, so a row at minute 5 stands exactly on the deadline
 * and expects "timedOut".
 */
const question = (ircid: string): MessagePart => ({
  type: "video-consent",
  consent: { ircid, timestamp: 0, timeout: 5 * MINUTE } as VideoConsent,
});
const video: MessagePart = { type: "video", url: "https://a.example/a.mp4" };
const step: MessagePart = { type: "progress", steps: [{ name: "Waiting", tags: [], values: [] }] };
/**
 * By default the answer is given at minute 1, the same moment at which a row is read unless it
 * sets a time. A row at minute 2 thus sees it one minute old, and a row at minute 16 sees it 15
 * minutes old.
 */
const said = (kind: "accepted" | "declined" | "stopped", at = MINUTE): ConsentAnswer => ({ kind, at, isSent: true });
/**
 * Has no time and counts as no answer, so the question is expected to be "asked" again.
 */
const failed: ConsentAnswer = { kind: "failed", reason: "Offline." };

type Case = {
  name: string;
  parts?: MessagePart[];
  message?: Partial<ThreadMessage>;
  answers?: Record<string, ConsentAnswer>;
  /** In minutes. */
  at?: number;
  states: string;
};

// The rows with two questions fix which one a video belongs to: an accepted question comes before
// an earlier unanswered one, a declined one is passed over, and a question that already has its
// video doesn't take the next.
test.each<Case>([
  { name: "nobody has said a word", states: "asked" },
  { name: "steps stand behind it", parts: [question("1"), step], states: "asked" },
  { name: "another stands behind it", parts: [question("1"), question("2")], states: "asked asked" },
  { name: "the connection is lost", message: lost, states: "asked" },
  { name: "the answer did not arrive", answers: { 1: failed }, states: "asked" },
  { name: "time has run out", at: 5, states: "timedOut" },
  { name: "time had run out when the answer ended", message: whole, at: 5, states: "timedOut" },
  { name: "it was answered elsewhere", message: whole, states: "gone" },
  { name: "it was just accepted", answers: { 1: said("accepted") }, states: "accepted" },
  { name: "it was accepted a while ago", answers: { 1: said("accepted") }, at: 2, states: "making" },
  {
    name: "the connection was lost since",
    answers: { 1: said("accepted") },
    message: lost,
    at: 8,
    states: "making",
  },
  { name: "no video has come for long", answers: { 1: said("accepted") }, at: 16, states: "refused" },
  { name: "the answer ends without its video", answers: { 1: said("accepted") }, message: whole, states: "refused" },
  { name: "the server refuses", answers: { 1: said("accepted") }, message: refused, at: 2, states: "refused" },
  { name: "it was just declined", answers: { 1: said("declined") }, states: "declined" },
  { name: "it was declined a while ago", answers: { 1: said("declined") }, at: 6, states: "gone" },
  { name: "it was accepted and stopped", answers: { 1: said("stopped") }, at: 2, states: "gone" },
  {
    name: "its video comes after a stop",
    parts: [question("1"), step, video],
    answers: { 1: said("stopped") },
    message: whole,
    states: "made",
  },
  {
    name: "the second was accepted first",
    parts: [question("1"), question("2"), step, video],
    answers: { 2: said("accepted") },
    at: 2,
    states: "asked made",
  },
  {
    name: "the first was declined",
    parts: [question("1"), question("2"), video],
    answers: { 1: said("declined") },
    at: 2,
    states: "gone made",
  },
  {
    name: "each has its video",
    parts: [question("1"), video, question("2"), step, video],
    states: "made made",
  },
])("$name: $states", ({ parts = [question("1")], message, answers = {}, at = 1, states }) => {
  const { questions } = readVideoQuestions({ ...answering, ...message }, parts, answers, at * MINUTE);
  expect(questions.map(({ state }) => state).join(" ")).toBe(states);
});

// A stopped answer has the status "SUCCESS" but no usage, and only that separates it from a whole
// one, which expects no further video.
test.each<[string, Partial<ThreadMessage>, at: number, boolean]>([
  ["while its stream is open", {}, 1, false],
  ["whose connection was lost", lost, 1, true],
  ["that the user has stopped", { status: "SUCCESS" }, 1, true],
  ["that is whole", whole, 1, false],
  ["that was refused", refused, 1, false],
  ["of which nothing has come for long", lost, 20, false],
])("an answer %s", (_name, message, at, isUnfinished) => {
  // No answers are passed, so only the question's own times and the message decide the result.
  const read = readVideoQuestions({ ...answering, ...message }, [question("1")], {}, at * MINUTE);
  expect(read.isUnfinished).toBe(isUnfinished);
});
