import { useEffect, useEffectEvent } from "react";
import { BackHandler } from "react-native";

/** While `isListening`, the system's back button calls `onBack` and does nothing else. */
export function useBackPress(isListening: boolean, onBack: () => void): void {
  const goBack = useEffectEvent(onBack);
  useEffect(() => {
    if (!isListening) return;
    const subscription = BackHandler.addEventListener("hardwareBackPress", () => {
      goBack();
      return true;
    });
    return () => subscription.remove();
  }, [isListening]);
}
