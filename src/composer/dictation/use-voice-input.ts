import { useFocusEffect } from "expo-router";
import { useCallback, useEffect } from "react";

import { useDrawer } from "@/design/panels/drawer-state";

import { bindVoiceInput, isDictating, stopVoiceInput, useVoiceInput } from "./voice-input";

/** Dictated text goes to this composer until another screen or the drawer opens. */
export function useVoiceInputEvents(onText: (text: string) => void): void {
  useFocusEffect(useCallback(() => bindVoiceInput(onText), [onText]));
  const isDrawerOpen = useDrawer((drawer) => drawer.isOpen);
  useEffect(() => {
    // A new chat that is opened from the drawer takes over the text of the composer, but not what is still being heard.
    if (isDrawerOpen) stopVoiceInput();
  }, [isDrawerOpen]);
}

export const useIsDictating = (): boolean => useVoiceInput(isDictating);

export const useVoiceError = (): string | null => useVoiceInput(({ error }) => error);
export const useVoiceRemedy = () => useVoiceInput(({ error, remedy }) => error && remedy);
