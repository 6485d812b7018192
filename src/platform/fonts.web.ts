import { useFonts } from "expo-font";
import { useLayoutEffect } from "react";

export const useFontsReady = (): boolean => {
  const [loaded, error] = useFonts({
    "GoogleSansFlex-Regular": require("@expo-google-fonts/google-sans-flex/400Regular/GoogleSansFlex_400Regular.ttf"),
    "GoogleSansFlex-Medium": require("@expo-google-fonts/google-sans-flex/500Medium/GoogleSansFlex_500Medium.ttf"),
    "GoogleSansFlex-SemiBold": require("@expo-google-fonts/google-sans-flex/600SemiBold/GoogleSansFlex_600SemiBold.ttf"),
    "GoogleSansFlex-Bold": require("@expo-google-fonts/google-sans-flex/700Bold/GoogleSansFlex_700Bold.ttf"),
    "GoogleSansCode-Regular": require("@expo-google-fonts/google-sans-code/400Regular/GoogleSansCode_400Regular.ttf"),
  });
  // Each face has its weight already, so the browser must thicken only the letters that come from other fonts.
  useLayoutEffect(() => {
    if (loaded) document.fonts.forEach((face) => (face.weight = "100 900"));
  }, [loaded]);
  return loaded || error !== null;
};
