import { ExpoSpeechRecognitionModule as recogniser } from "expo-speech-recognition";

/** What a recognition tells. Nothing comes after its end, nor once it was aborted. */
export type SpeechListener = {
  onStart: () => void;
  /** Words that are not final are replaced by the next that come. */
  onResult: (transcript: string, isFinal: boolean) => void;
  /** How loud it is, meaningful from 0 to 10. */
  onVolume: (volume: number) => void;
  /** With a code of the Web Speech API when it failed. */
  onEnd: (errorCode?: string) => void;
};

export type Recognition = {
  /** Listens no more, and ends once the last words are settled. */
  stop: () => void;
  abort: () => void;
};

const VOLUME_INTERVAL_MS = 100;

/** Refused "for good", only the system's settings change it. */
export type SpeechPermission = "granted" | "refused" | "refused for good";

/** Asks for the microphone and for speech recognition together. */
export async function requestSpeechPermission(): Promise<SpeechPermission> {
  const { granted, canAskAgain } = await recogniser.requestPermissionsAsync();
  if (granted) return "granted";
  return canAskAgain ? "refused" : "refused for good";
}

/** Throws when it can't even begin. */
export function startRecognition(language: string, listener: SpeechListener): Recognition {
  // Before Android 12 nothing comes of a start where no app recognises speech, not even a failure.
  if (recogniser.isRecognitionAvailable() === false) throw new Error("No app recognises speech.");
  // The events don't say whose they are, and those of the recognition before may still be on their way.
  let hasBegun = false;
  const leave = () => subscriptions.forEach((subscription) => subscription.remove());
  const end = (errorCode?: string) => {
    leave();
    listener.onEnd(errorCode);
  };
  const subscriptions = [
    recogniser.addListener("audiostart", () => {
      hasBegun = true;
    }),
    recogniser.addListener("start", () => hasBegun && listener.onStart()),
    recogniser.addListener("volumechange", ({ value }) => hasBegun && listener.onVolume(value)),
    recogniser.addListener("result", ({ results, isFinal }) => {
      if (hasBegun) listener.onResult(results[0]?.transcript ?? "", isFinal);
    }),
    recogniser.addListener("error", ({ error, code }) => {
      const couldNotBegin = code === -1 && error !== "aborted";
      if (hasBegun || couldNotBegin) end(error);
    }),
    recogniser.addListener("end", () => hasBegun && end()),
  ];

  try {
    recogniser.start({
      lang: language,
      interimResults: true,
      continuous: true,
      addsPunctuation: true,
      requiresOnDeviceRecognition: false,
      volumeChangeEventOptions: { enabled: true, intervalMillis: VOLUME_INTERVAL_MS },
    });
  } catch (failure) {
    leave();
    throw failure;
  }
  return {
    stop: () => recogniser.stop(),
    abort: () => {
      leave();
      recogniser.abort();
    },
  };
}
