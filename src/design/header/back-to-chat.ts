import { router } from "expo-router";

/** Back to the screen beneath, or to a new chat when there is none. */
export function backToChat(): void {
  if (router.canGoBack()) router.back();
  else router.replace("/");
}
