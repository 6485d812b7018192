import { interfaceLanguage, t, type InterfaceLanguage } from "@/i18n";
import { announce } from "@/platform/interaction/announce";
import { watchAppInFront } from "@/platform/device/app-in-front";
import { deviceLocales } from "@/platform/device/locales";
import { type Recognition, requestSpeechPermission, startRecognition } from "@/platform/media/speech";
import { analytics } from "@/utils/analytics";
import { logger } from "@/utils/logger";
import { accountStore } from "@/utils/stores";

import { speechLanguage } from "./speech-language";
import { addVoiceLevel, resetVoiceLevels } from "./voice-levels";

/** While it starts and records, the composer shows the dictation in the place of the prompt. */
export type VoiceInputStatus = "idle" | "starting" | "recording" | "stopping";

export type VoiceInputState = {
  status: VoiceInputStatus;
  /** The prompt as it was when dictation began. */
  baseText: string;
  /** What the recogniser has settled. */
  finalText: string;
  /** What the prompt is to hold; null until something was heard. */
  heardText: string | null;
  /** The latest failure, until it is dismissed or something else is typed. */
  error: string | null;
  /** Where the user can mend it, besides another try. */
  remedy: "settings" | null;
};

type WritePrompt = (text: string) => void;

const STOP_TIMEOUT_MS = 1500;
const RETURN_MS = 500;

/** The one dictation of the app. */
export const useVoiceInput = accountStore<VoiceInputState>()(() => ({
  status: "idle",
  baseText: "",
  finalText: "",
  heardText: null,
  error: null,
  remedy: null,
}));

let recognition: Recognition | null = null;
/** That of the composer on screen. */
let writePrompt: WritePrompt | null = null;
let latestStart = 0;
let lastEndAt = 0;
let stopTimer: ReturnType<typeof setTimeout> | undefined;

export const isDictating = ({ status }: VoiceInputState): boolean => status === "starting" || status === "recording";

const WITHOUT_BLANKS: readonly InterfaceLanguage[] = ["ja", "th", "zh-CN", "zh-Hant"];

/** Exactly one blank between the pieces, in languages that write blanks. */
const joinTranscript = (...pieces: string[]): string =>
  pieces
    .map((piece) => piece.trim())
    .filter(Boolean)
    .join(WITHOUT_BLANKS.includes(interfaceLanguage()) ? "" : " ");

function abortRecognition(): void {
  clearTimeout(stopTimer);
  recognition?.abort();
  recognition = null;
}

/** Leaves the dictation. What was heard until then goes into the prompt. */
function leaveFor(status: "stopping" | "idle"): void {
  const before = useVoiceInput.getState();
  useVoiceInput.setState({ status });
  if (status === "idle") resetVoiceLevels();
  if (!isDictating(before)) return;
  lastEndAt = Date.now();
  if (before.heardText !== null) {
    writePrompt?.(before.heardText);
    announce(before.heardText);
  }
}

export const dismissVoiceError = (): void => useVoiceInput.setState({ error: null });

function failVoiceInput(error: string, remedy: VoiceInputState["remedy"] = null): void {
  leaveFor("idle");
  useVoiceInput.setState({ error, remedy });
}

/** Dictates behind the text that the prompt holds already. */
export async function startVoiceInput(baseText: string): Promise<void> {
  if (isDictating(useVoiceInput.getState())) return;
  endVoiceInput();
  dismissVoiceError();
  resetVoiceLevels();
  useVoiceInput.setState({ status: "starting", baseText, finalText: "", heardText: null });

  const start = ++latestStart;
  const permission = await requestSpeechPermission().catch((failure: unknown) => {
    logger.error(failure, "ERROR/VOICE/PERMISSION_FAILED");
    return null;
  });
  // Stopped or cancelled while the system asked.
  if (start !== latestStart || useVoiceInput.getState().status !== "starting") return;
  if (permission === null) return failVoiceInput(t("composer.voice.couldNotStart"));
  if (permission !== "granted") {
    return failVoiceInput(
      t("composer.voice.permissionRequired"),
      permission === "refused for good" ? "settings" : null,
    );
  }
  analytics.track({ name: "prompt_input_speech" });
  const language = interfaceLanguage();
  beginRecognition(speechLanguage(language, deviceLocales()), speechLanguage(language, []));
}

/** Nobody spoke, of which Android has a code of its own, or nobody listens any more. */
const QUIET_ENDS = ["no-speech", "speech-timeout", "aborted"];

function beginRecognition(language: string, fallbackLanguage: string): void {
  try {
    recognition = startRecognition(language, {
      onStart: () => {
        // A stop that came before there was anything to stop.
        if (useVoiceInput.getState().status === "stopping") recognition?.stop();
        else {
          useVoiceInput.setState({ status: "recording" });
          announce(t("composer.dictateMessage"));
        }
      },
      onResult,
      onVolume: addVoiceLevel,
      onEnd: (errorCode) => {
        recognition = null;
        clearTimeout(stopTimer);
        const isStopping = useVoiceInput.getState().status === "stopping";
        if (errorCode === undefined || isStopping || QUIET_ENDS.includes(errorCode)) {
          leaveFor("idle");
        } else if (errorCode === "language-not-supported" && language !== fallbackLanguage) {
          beginRecognition(fallbackLanguage, fallbackLanguage);
        } else {
          failVoiceInput(errorCode === "network" ? t("errors.offline") : t("composer.voice.failed"));
        }
      },
    });
  } catch (failure) {
    logger.warn({ language, reason: String(failure) }, "WARN/VOICE/START_FAILED");
    failVoiceInput(t("composer.voice.couldNotStart"));
  }
}

function onResult(transcript: string, isFinal: boolean): void {
  const { status, baseText, finalText: before } = useVoiceInput.getState();
  const finalText = isFinal ? joinTranscript(before, transcript) : before;
  const heardText = joinTranscript(baseText, finalText, isFinal ? "" : transcript);
  useVoiceInput.setState({ finalText, heardText });
  // The prompt is on screen again and shows what was heard; the last words still come.
  if (status === "stopping") writePrompt?.(heardText);
}

/** Ends the dictation and keeps what was heard. */
export function stopVoiceInput(): void {
  if (!isDictating(useVoiceInput.getState())) return;
  leaveFor("stopping");
  recognition?.stop();
  clearTimeout(stopTimer);
  stopTimer = setTimeout(endVoiceInput, STOP_TIMEOUT_MS);
}

/** Ends the dictation and gives the prompt back as it was before. */
export function cancelVoiceInput(): void {
  dismissVoiceError();
  const { status, baseText } = useVoiceInput.getState();
  if (status === "idle") return;
  abortRecognition();
  useVoiceInput.setState({ finalText: "", heardText: null });
  leaveFor("idle");
  writePrompt?.(baseText);
}

/** Waits no longer for the last words of a dictation that was stopped: the prompt is the user's again. */
export function endVoiceInput(): void {
  if (useVoiceInput.getState().status !== "stopping") return;
  abortRecognition();
  leaveFor("idle");
}

/** Without its composer nobody dictates. What was heard by then still goes into that prompt. */
function leaveComposer(): void {
  abortRecognition();
  leaveFor("idle");
  writePrompt = null;
}

/** Has what is heard written into the prompt of the composer on screen, until the returned function runs. */
export function bindVoiceInput(write: WritePrompt): () => void {
  leaveComposer();
  writePrompt = write;
  // The app also counts as left while the system asks for the microphone: then nothing is recognised yet.
  const unwatch = watchAppInFront((isInFront) => {
    if (!isInFront && recognition) stopVoiceInput();
  });
  return () => {
    unwatch();
    if (writePrompt === write) leaveComposer();
  };
}

/** Whether the composer comes back from a dictation just now. */
export const isReturningFromDictation = (): boolean => Date.now() - lastEndAt < RETURN_MS;
