import { router, useFocusEffect } from "expo-router";

const goHome = () => router.dismissTo("/");

/** A link to an unknown address goes back to the home screen. A redirect would open a second one above it. */
export function UnknownAddress() {
  useFocusEffect(goHome);
  return null;
}
