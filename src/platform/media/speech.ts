import { ExpoSpeechRecognitionModule as recogniser } from "expo-speech-recognition";

/** Callbacks of a speech recognition. None is called after `onEnd` or `abort`. */
export type SpeechListener = {
  onStart: () => void;
  /** A transcript that isn't final is replaced by the next one. */
  onResult: (transcript: string, isFinal: boolean) => void;
  /** The volume, from 0 (not audible) to 10. */
  onVolume: (volume: number) => void;
  /** `errorCode` is one of the Web Speech API, if the recognition failed. */
  onEnd: (errorCode?: string) => void;
};

export type Recognition = {
  /** Stops listening. `onEnd` follows after the last result. */
  stop: () => void;
  abort: () => void;
};

const VOLUME_INTERVAL_MS = 100;

/** After "refused for good" only the system's settings can grant it. */
export type SpeechPermission = "granted" | "refused" | "refused for good";

/** Asks for the permissions to use the microphone and speech recognition. */
export async function requestSpeechPermission(): Promise<SpeechPermission> {
  const { granted, canAskAgain } = await recogniser.requestPermissionsAsync();
  if (granted) return "granted";
  return canAskAgain ? "refused" : "refused for good";
}

/** Throws when the device can't recognise speech. */
export function startRecognition(language: string, listener: SpeechListener): Recognition {
  // Without an app that recognises speech, Android before 12 would send no events at all, not even an error.
  if (recogniser.isRecognitionAvailable() === false) throw new Error("No app recognises speech.");
  // Events don't name their recognition, and those of the last one may still come. A new one begins with "audiostart".
  let hasBegun = false;
  const unsubscribe = () => subscriptions.forEach((subscription) => subscription.remove());
  const end = (errorCode?: string) => {
    unsubscribe();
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
    unsubscribe();
    throw failure;
  }
  return {
    stop: () => recogniser.stop(),
    abort: () => {
      unsubscribe();
      recogniser.abort();
    },
  };
}
