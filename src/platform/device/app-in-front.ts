import { AppState } from "react-native";

/** Calls `onChange` when the app goes to the background and when it comes back. Returns a function that stops this. */
export function watchAppInFront(onChange: (isInFront: boolean) => void): () => void {
  const subscription = AppState.addEventListener("change", (state) => onChange(state === "active"));
  return () => subscription.remove();
}
