import { BackHandler } from "react-native";

/** Takes the system's back button over until the returned function runs. */
export function onBackButton(goBack: () => void): () => void {
  const subscription = BackHandler.addEventListener("hardwareBackPress", () => {
    goBack();
    return true;
  });
  return () => subscription.remove();
}
