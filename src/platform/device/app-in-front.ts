import { AppState } from "react-native";

/** Tells when the app leaves the screen and when it is back, until the returned function runs. */
export function watchAppInFront(onChange: (isInFront: boolean) => void): () => void {
  const subscription = AppState.addEventListener("change", (state) => onChange(state === "active"));
  return () => subscription.remove();
}
