import { router, useFocusEffect } from "expo-router";

const goHome = () => router.dismissTo("/");

/** A link that leads nowhere shows the home screen beneath: opening another would leave two of them. */
export function UnknownAddress() {
  useFocusEffect(goHome);
  return null;
}
