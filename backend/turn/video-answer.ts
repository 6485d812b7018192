/*
 * Builds answers that stop halfway until the user has replied to a proposed video. A proposal gets
 * a fresh id, which goes both into its markup and into state.consents, where a callback waits
 * under it. Calling that callback settles the promise on which the generator is paused. Progress
 * and video follow only after consent, while a refusal or the end of the time skips them.
 */
import { randomUUID } from "node:crypto";

import type { VideoConsentDecision } from "../../src/api/generated/types.gen.ts";
import { text, type Turn } from "./answers.ts";
import type { AnswerPart } from "./parts.ts";

const CONSENT_MS = 5 * 60_000;
/** Long enough to see how the app waits for a video. */
const STEP_MS = 3500;
const PROPOSED_VIDEO =
  "A calm sea at sunset, seen from a low cliff. The sun stands just above the horizon and throws a path of light over slow waves.";

/** Waits for the user's reply to a proposed video. Resolves to undefined when the time is over. */
function waitForConsent({ state }: Turn, id: string): Promise<VideoConsentDecision["event"] | undefined> {
  return new Promise((resolve) => {
    // With unref, an open proposal doesn't keep the process running.
    const timer = setTimeout(() => {
      // A reply that comes later finds no callback under this id.
      state.consents.delete(id);
      resolve(undefined);
    }, CONSENT_MS).unref();
    state.consents.set(id, (event) => {
      clearTimeout(timer);
      resolve(event);
    });
  });
}

const WAITING: AnswerPart = {
  type: "progress",
  steps: [{ id: "confirmation", name: "Waiting for your confirmation" }],
  takes: 100,
};

/** Proposes a video and makes it after the user's consent. Some prompts get two, one after the other or at once. */
export async function* video(turn: Turn): AsyncGenerator<AnswerPart> {
  const first = proposeVideo(turn);
  yield first.question;
  if (/\bat once\b/i.test(turn.prompt)) {
    const second = proposeVideo(turn);
    yield second.question;
    yield WAITING;
    // Each reply is mapped to its proposal, since the race has to tell which one was settled
    // first. Running out of time counts too.
    const earlier = await Promise.race([first, second].map((asked) => asked.reply.then(() => asked)));
    yield* makeVideo(turn, earlier.reply);
    // If this reply came while the first video was being made, its promise has kept it.
    return yield* makeVideo(turn, (earlier === first ? second : first).reply);
  }
  yield* makeVideo(turn, first.reply);
  // The plural asks for a second video, which is proposed even if the first one was declined.
  if (!/\bvideos\b/i.test(turn.prompt)) return;
  // The time for this consent starts here, so making the first video doesn't use it up.
  const second = proposeVideo(turn);
  yield second.question;
  yield* makeVideo(turn, second.reply);
}

/** Proposes a video. After the user's consent the answer ends with an error. */
export async function* refusedVideo(turn: Turn): AsyncGenerator<AnswerPart> {
  const { question, reply } = proposeVideo(turn);
  yield question;
  // Consent brings the progress but no video.
  if ((await reply)?.status === "SUCCESS") yield videoProgress(turn);
}

type Proposal = { question: AnswerPart; reply: ReturnType<typeof waitForConsent> };

function proposeVideo(turn: Turn): Proposal {
  const id = randomUUID();
  // Registered before the question is sent, so even a quick reply finds its callback.
  const reply = waitForConsent(turn, id);
  // The values are put between quotes unescaped, so none of them may contain a double quote.
  const attributes = Object.entries({
    ircid: id,
    prompt: PROPOSED_VIDEO,
    defaultduration: 5,
    allowedDurations: "5,8,10",
    defaultaspectratio: "16:9",
    supportedaspectratios: "16:9,9:16",
    supportsaudio: true,
    creditcostwithaudio: 6,
    creditcostwithoutaudio: 4,
    timeout: CONSENT_MS,
    timestamp: Date.now(),
  }).map(([name, value]) => `${name}="${value}"`);
  return { question: text(`<video-tool-consent ${attributes.join(" ")}></video-tool-consent>`), reply };
}

/**
 * Two steps of 3500 ms make about seven seconds at pace 1.
 */
function videoProgress({ request }: Turn): AnswerPart {
  const model = request.metadata.preferredVideoModel ?? "fal-ai/veo3.1/fast";
  return {
    type: "progress",
    name: "Video",
    icon: "VIDEO",
    takes: STEP_MS,
    steps: [
      { id: "prepare", name: "Preparing video", icon: "VIDEO" },
      { id: "generate", name: "Generating video", icon: "VIDEO", values: [{ type: "TEXT", value: model }] },
    ],
  };
}

/** Makes the video if the user agrees. */
async function* makeVideo(turn: Turn, reply: Proposal["reply"]): AsyncGenerator<AnswerPart> {
  const consent = await reply;
  // After a timeout the consent is undefined, which ends here just like a refusal.
  if (consent?.status !== "SUCCESS") return;
  const { aspectRatio = "16:9" } = consent.data;
  yield videoProgress(turn);
  // Any ratio other than 9:16 gets the wide file.
  const file = aspectRatio === "9:16" ? "sea-9x16" : "sea-16x9";
  yield text(
    `<video src="${turn.origin}/content/videos/${file}.mp4"></video>\n\nThe loop closes smoothly, so it can run as a background.`,
  );
}
