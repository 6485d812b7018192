/*
 * Checks how the state of each proposed video follows from the message, its parts, the choices on
 * this device and the time. Each row of the first table becomes one call of readVideoProposals,
 * whose states are joined in the order of the proposals and compared as one string. The second
 * table looks only at whether a video may still be added after the stream has ended. The time is
 * passed in as a number, so no fake timers are needed.
 */
import type { MessagePart, VideoConsent } from "../parts/message-part";
import { ROOT_ID, type ThreadMessage } from "../tree/message-tree";
import { readVideoProposals, type ConsentChoice } from "./video-proposals";

const MINUTE = 60_000;
/**
 * A row's message is spread over this one. It has neither usage nor error, so by default the
 * answer counts as neither complete nor refused.
 */
const answering: ThreadMessage = {
  id: "a",
  role: "assistant",
  parentId: ROOT_ID,
  timestamp: 0,
  parts: [],
  status: "STREAMING",
};
/**
 * An error without a type is a lost connection, not a refusal: an open proposal stays open and an
 * accepted one stays "making".
 */
const lost: Partial<ThreadMessage> = { status: "ERROR", error: { message: "Connection lost." } };
const refused: Partial<ThreadMessage> = { status: "ERROR", error: { message: "No.", type: "REFUSED" } };
/**
 * The usage marks an answer as complete; the status "SUCCESS" alone doesn't.
 */
const complete: Partial<ThreadMessage> = { status: "SUCCESS", usage: { totals: {}, tools: {} } };

/**
 * The deadline is at 300,000 ms. For a complete answer the clock tolerance moves it to 290,000 ms,
 * so 4.9 minutes (294,000 ms) already gives "timedOut".
 */
const proposal = (ircid: string): MessagePart => ({
  type: "video-consent",
  consent: { ircid, timestamp: 0, timeout: 5 * MINUTE } as VideoConsent,
});
const video: MessagePart = { type: "video", url: "https://a.example/a.mp4" };
const step: MessagePart = { type: "progress", steps: [{ name: "Waiting", tags: [], values: [] }] };
type Kind = "accepted" | "declined" | "stopped" | "settled";
/**
 * Chosen at minute 1, which is also the default time of a row. An accepted choice is therefore
 * "accepted" at first, "making" at minute 2 and "refused" from minute 16, when its 15 minutes are
 * over.
 */
const chosen = (kind: Kind, isSent = true): ConsentChoice => ({ kind, at: MINUTE, isSent });
const failed: ConsentChoice = { kind: "failed", reason: "Offline." };

type Case = {
  name: string;
  parts?: MessagePart[];
  message?: Partial<ThreadMessage>;
  choices?: Record<string, ConsentChoice>;
  /** In minutes. */
  at?: number;
  /**
   * The expected states, one for each proposal, separated by spaces.
   */
  states: string;
};

// A video goes to the first open proposal before it that was accepted or stopped, or else to the
// first that wasn't declined. That is why proposal 2 gets the video when only it was accepted,
// although proposal 1 comes earlier.
test.each<Case>([
  { name: "the user hasn't chosen yet", states: "asked" },
  { name: "steps follow it", parts: [proposal("1"), step], states: "asked" },
  { name: "another follows it", parts: [proposal("1"), proposal("2")], states: "asked asked" },
  { name: "the connection is lost", message: lost, states: "asked" },
  { name: "the choice could not be sent", choices: { 1: failed }, states: "asked" },
  { name: "time has run out", at: 5, states: "timedOut" },
  { name: "time had run out when the answer ended", message: complete, at: 5, states: "timedOut" },
  { name: "the server's clock is ahead when time runs out", message: complete, at: 4.9, states: "timedOut" },
  { name: "the user has chosen on another device", message: complete, states: "gone" },
  { name: "it was just accepted", choices: { 1: chosen("accepted") }, states: "accepted" },
  { name: "it was accepted a while ago", choices: { 1: chosen("accepted") }, at: 2, states: "making" },
  {
    name: "the connection was lost since",
    choices: { 1: chosen("accepted") },
    message: lost,
    at: 8,
    states: "making",
  },
  { name: "no video has come for long", choices: { 1: chosen("accepted") }, at: 16, states: "refused" },
  {
    name: "the answer ends without its video",
    choices: { 1: chosen("accepted") },
    message: complete,
    states: "refused",
  },
  { name: "the server refuses", choices: { 1: chosen("accepted") }, message: refused, at: 2, states: "refused" },
  {
    name: "the server hasn't heard of the consent for long",
    choices: { 1: chosen("accepted", false) },
    at: 2,
    states: "accepted",
  },
  { name: "the server hasn't heard of the refusal", choices: { 1: chosen("declined", false) }, states: "declining" },
  { name: "the server knew the choice before", choices: { 1: chosen("settled") }, states: "making" },
  {
    name: "the server knew the choice before, and ends without a video",
    choices: { 1: chosen("settled") },
    message: complete,
    states: "gone",
  },
  {
    name: "the server knew the choice before, and has the video",
    parts: [proposal("1"), video],
    choices: { 1: chosen("settled") },
    states: "made",
  },
  { name: "it was just declined", choices: { 1: chosen("declined") }, states: "declined" },
  { name: "it was declined a while ago", choices: { 1: chosen("declined") }, at: 6, states: "gone" },
  { name: "it was accepted and stopped", choices: { 1: chosen("stopped") }, at: 2, states: "gone" },
  {
    name: "its video comes after a stop",
    parts: [proposal("1"), step, video],
    choices: { 1: chosen("stopped") },
    message: complete,
    states: "made",
  },
  {
    name: "the second was accepted first",
    parts: [proposal("1"), proposal("2"), step, video],
    choices: { 2: chosen("accepted") },
    at: 2,
    states: "asked made",
  },
  {
    name: "the first was declined",
    parts: [proposal("1"), proposal("2"), video],
    choices: { 1: chosen("declined") },
    at: 2,
    states: "gone made",
  },
  {
    name: "each has its video",
    parts: [proposal("1"), video, proposal("2"), step, video],
    states: "made made",
  },
])("$name: $states", ({ parts = [proposal("1")], message, choices = {}, at = 1, states }) => {
  const { proposals } = readVideoProposals({ ...answering, ...message }, parts, choices, at * MINUTE);
  expect(proposals.map(({ state }) => state).join(" ")).toBe(states);
});

test.each<[string, Partial<ThreadMessage>, at: number, boolean]>([
  ["while its stream is open", {}, 1, false],
  ["whose connection was lost", lost, 1, true],
  ["that the user has stopped", { status: "SUCCESS" }, 1, true],
  ["that is whole", complete, 1, false],
  ["that was refused", refused, 1, false],
  ["of which nothing has come for long", lost, 20, false],
])("an answer %s", (_name, message, at, isUnfinished) => {
  // Without a choice, the 15 minutes count from the deadline: 5 + 15 = 20. The end itself is
  // excluded, so at minute 20 the answer is no longer unfinished.
  const read = readVideoProposals({ ...answering, ...message }, [proposal("1")], {}, at * MINUTE);
  expect(read.isUnfinished).toBe(isUnfinished);
});
