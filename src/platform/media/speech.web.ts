/*
 * Recognises speech with the browser's own recogniser and measures the volume separately at the
 * microphone. A single AbortController ties the two together: its signal removes the recogniser's
 * listeners, stops the volume timer and closes the microphone. It is aborted when the recognition
 * ends, fails or is aborted by the caller, so the listener hears nothing after that. Asking for
 * permission opens the microphone as well, but only for a moment.
 */
import type { Recognition, SpeechListener, SpeechPermission } from "./speech";

type BrowserRecogniser = {
  lang: string;
  interimResults: boolean;
  continuous: boolean;
  start: () => void;
  stop: () => void;
  abort: () => void;
} & EventTarget;
type ResultEvent = Event & { resultIndex: number; results: SpeechRecognitionResultList };
type ErrorEvent = Event & { error: string };

declare const window: Window & {
  SpeechRecognition?: new () => BrowserRecogniser;
  webkitSpeechRecognition?: new () => BrowserRecogniser;
};

const VOLUME_INTERVAL_MS = 100;
/** Scales the signal's mean so that a voice close to the microphone reaches 10. */
const VOLUME_GAIN = 40;

const openMicrophone = () => navigator.mediaDevices.getUserMedia({ audio: true });
const closeMicrophone = (stream: MediaStream) => stream.getTracks().forEach((track) => track.stop());

export async function requestSpeechPermission(): Promise<SpeechPermission> {
  try {
    // Opening the microphone is what makes the browser ask. The stream itself isn't needed, and
    // would keep the microphone in use if it weren't closed.
    closeMicrophone(await openMicrophone());
    return "granted";
  } catch (failure) {
    // Without a microphone for the page there is no volume to show, but the browser's recognition may work all the
    // same.
    return failure instanceof DOMException && failure.name === "NotAllowedError" ? "refused" : "granted";
  }
}

/** The browser's recognition reports no volume, so this measures it at the microphone until the signal aborts. */
async function watchVolume(onVolume: SpeechListener["onVolume"], signal: AbortSignal): Promise<void> {
  const stream = await openMicrophone();
  // The recognition may have ended while the browser was still asking for the microphone. An
  // "abort" listener added now would never be called, and the microphone would stay open.
  if (signal.aborted) return closeMicrophone(stream);
  const context = new AudioContext();
  const analyser = context.createAnalyser();
  context.createMediaStreamSource(stream).connect(analyser);
  const samples = new Float32Array(analyser.fftSize);
  const timer = setInterval(() => {
    analyser.getFloatTimeDomainData(samples);
    // The root mean square of the samples, which lie around 0 and would cancel out in a plain
    // mean. Samples of 0.1 and -0.1 give 0.1, and so a volume of 4; 0.25 gives 10.
    onVolume(VOLUME_GAIN * Math.sqrt(samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length));
  }, VOLUME_INTERVAL_MS);
  signal.addEventListener("abort", () => {
    clearInterval(timer);
    closeMicrophone(stream);
    void context.close();
  });
}

export function startRecognition(language: string, listener: SpeechListener): Recognition {
  const Recogniser = window.SpeechRecognition ?? window.webkitSpeechRecognition;
  if (!Recogniser) throw new Error("This browser can't recognise speech.");
  const recogniser = new Recogniser();
  const running = new AbortController();
  const { signal } = running;
  const end = (errorCode?: string) => {
    // Aborting first removes the listeners, so the "end" that follows an "error" doesn't call
    // `onEnd` a second time.
    running.abort();
    listener.onEnd(errorCode);
  };
  const on = <E extends Event>(name: string, handle: (event: E) => void) =>
    recogniser.addEventListener(name, (event) => handle(event as E), { signal });

  on("start", listener.onStart);
  on("end", () => end());
  on<ErrorEvent>("error", ({ error }) => end(error));
  on<ResultEvent>("result", ({ results, resultIndex }) => {
    const all = Array.from(results, (result) => ({ isFinal: result.isFinal, transcript: result[0]?.transcript ?? "" }));
    // `results` holds the whole session, and `resultIndex` is the first that changed, so earlier
    // final ones aren't reported twice. With a final "Hello", then " wor" and "ld" still open, and
    // an index of 1, nothing is settled and " world" goes out as one interim transcript.
    const settled = all.slice(resultIndex).filter(({ isFinal }) => isFinal);
    const interim = all.filter(({ isFinal }) => !isFinal);
    settled.forEach(({ transcript }) => listener.onResult(transcript, true));
    if (interim.length > 0) listener.onResult(interim.map(({ transcript }) => transcript).join(""), false);
  });

  recogniser.lang = language;
  recogniser.interimResults = true;
  recogniser.continuous = true;
  recogniser.start();
  watchVolume(listener.onVolume, signal).catch(() => {
    // Without a microphone for the page the volume stays at 0.
  });
  return {
    stop: () => recogniser.stop(),
    abort: () => {
      // Comes before the recogniser's abort, whose "error" and "end" events would otherwise reach
      // `onEnd`.
      running.abort();
      recogniser.abort();
    },
  };
}
