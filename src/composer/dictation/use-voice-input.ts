import { useFocusEffect } from "expo-router";
import { useCallback } from "react";

import { bindVoiceInput, isDictating, useVoiceInput } from "./voice-input";

/** Dictated text goes to this composer while its screen is in front. */
export function useVoiceInputEvents(onText: (text: string) => void): void {
  useFocusEffect(useCallback(() => bindVoiceInput(onText), [onText]));
}

export const useIsDictating = (): boolean => useVoiceInput(isDictating);

export const useVoiceError = (): string | null => useVoiceInput(({ error }) => error);
export const useVoiceRemedy = () => useVoiceInput(({ error, remedy }) => error && remedy);
