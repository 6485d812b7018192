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

/** While starting and recording, the composer shows the dictation instead of the prompt. */
export type VoiceInputStatus = "idle" | "starting" | "recording" | "stopping";

export type VoiceInputState = {
  status: VoiceInputStatus;
  /** The prompt as it was when dictation began. */
  baseText: string;
  /** What was recognised and won't change any more. */
  finalText: string;
  /** The new text of the prompt: the old one and what was heard. Null until something was heard. */
  heardText: string | null;
  /** The text of the latest failure, until it is dismissed or the user types. */
  error: string | null;
  /** Where the user can solve the problem, if trying again is not enough. */
  remedy: "settings" | null;
};

type WritePrompt = (text: string) => void;

const STOP_TIMEOUT_MS = 1500;
const RETURN_ANIMATION_MS = 500;

/** The state of the dictation. There is only one at a time in the app. */
export const useVoiceInput = accountStore<VoiceInputState>()(() => ({
  status: "idle",
  baseText: "",
  finalText: "",
  heardText: null,
  error: null,
  remedy: null,
}));

let recognition: Recognition | null = null;
/** Sets the text of the composer on screen. */
let writePrompt: WritePrompt | null = null;
let startCount = 0;
let lastEndAt = -Infinity;
let stopTimer: ReturnType<typeof setTimeout> | undefined;

export const isDictating = ({ status }: VoiceInputState): boolean => status === "starting" || status === "recording";

const LANGUAGES_WITHOUT_SPACES: readonly InterfaceLanguage[] = ["ja", "th", "zh-CN", "zh-Hant"];

/** Joins with exactly one space, or with none in languages that are written without spaces. */
const joinTranscript = (...pieces: string[]): string =>
  pieces
    .map((piece) => piece.trim())
    .filter(Boolean)
    .join(LANGUAGES_WITHOUT_SPACES.includes(interfaceLanguage()) ? "" : " ");

function abortRecognition(): void {
  clearTimeout(stopTimer);
  recognition?.abort();
  recognition = null;
}

/** Returns from the dictation to the prompt, which gets what was heard until now. */
function returnToPrompt(status: "stopping" | "idle"): void {
  const before = useVoiceInput.getState();
  const { heardText } = before;
  useVoiceInput.setState({ status });
  if (status === "idle") {
    resetVoiceLevels();
    // Only now, because the last words may arrive after a stop.
    if (before.status !== "idle" && heardText !== null) announce(heardText);
  }
  if (!isDictating(before)) return;
  lastEndAt = performance.now();
  if (heardText !== null) writePrompt?.(heardText);
}

export const dismissVoiceError = (): void => useVoiceInput.setState({ error: null });

function failVoiceInput(error: string, remedy: VoiceInputState["remedy"] = null): void {
  returnToPrompt("idle");
  useVoiceInput.setState({ error, remedy });
}

/** Starts a dictation that continues the given text of the prompt. */
export async function startVoiceInput(baseText: string): Promise<void> {
  if (isDictating(useVoiceInput.getState())) return;
  endVoiceInput();
  dismissVoiceError();
  resetVoiceLevels();
  useVoiceInput.setState({ status: "starting", baseText, finalText: "", heardText: null });

  const start = ++startCount;
  const permission = await requestSpeechPermission().catch((failure: unknown) => {
    logger.error(failure, "ERROR/VOICE/PERMISSION_FAILED");
    return null;
  });
  // Stopped or cancelled while the system asked for the permission.
  if (start !== startCount || useVoiceInput.getState().status !== "starting") return;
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

/** Codes for which no error is shown: the user said nothing, or the recognition was aborted. */
const HARMLESS_ERRORS = ["no-speech", "speech-timeout", "aborted"];

function beginRecognition(language: string, fallbackLanguage: string): void {
  try {
    recognition = startRecognition(language, {
      onStart: () => {
        // The user stopped it before the recogniser had started, which ignores such a stop.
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
        if (errorCode === undefined || isStopping || HARMLESS_ERRORS.includes(errorCode)) {
          returnToPrompt("idle");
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
  // The prompt is visible again, but the last words of the dictation still arrive.
  if (status === "stopping") writePrompt?.(heardText);
}

/** Stops the dictation and keeps what was heard. Its last words may still arrive afterwards. */
export function stopVoiceInput(): void {
  if (!isDictating(useVoiceInput.getState())) return;
  returnToPrompt("stopping");
  recognition?.stop();
  clearTimeout(stopTimer);
  stopTimer = setTimeout(endVoiceInput, STOP_TIMEOUT_MS);
}

/** Ends the dictation and restores the prompt as it was before. */
export function cancelVoiceInput(): void {
  dismissVoiceError();
  const { status, baseText } = useVoiceInput.getState();
  if (status === "idle") return;
  abortRecognition();
  useVoiceInput.setState({ finalText: "", heardText: null });
  returnToPrompt("idle");
  writePrompt?.(baseText);
}

/** Stops waiting for the last words of a stopped dictation, because they would replace what the user types now. */
export function endVoiceInput(): void {
  if (useVoiceInput.getState().status !== "stopping") return;
  abortRecognition();
  returnToPrompt("idle");
}

/** Ends the dictation when its composer leaves the screen. What was heard until then still goes into its prompt. */
function unbindComposer(): void {
  abortRecognition();
  returnToPrompt("idle");
  writePrompt = null;
}

/** Dictated text goes to `write` until the returned function is called. */
export function bindVoiceInput(write: WritePrompt): () => void {
  unbindComposer();
  writePrompt = write;
  // The system's question for the microphone also takes the app out of the foreground; there is no recognition then.
  const unwatch = watchAppInFront((isInFront) => {
    if (!isInFront && recognition) stopVoiceInput();
  });
  return () => {
    unwatch();
    if (writePrompt === write) unbindComposer();
  };
}

/** Whether a dictation has ended just now, so that the composer's buttons appear with an animation. */
export const isReturningFromDictation = (): boolean => performance.now() - lastEndAt < RETURN_ANIMATION_MS;
