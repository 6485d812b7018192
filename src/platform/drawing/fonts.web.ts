import { useFonts } from "expo-font";
import { useLayoutEffect } from "react";

export const useFontsReady = (): boolean => {
  const [loaded, error] = useFonts({
    "GoogleSans-Regular": require("@/assets/fonts/GoogleSans-Regular.ttf"),
    "GoogleSans-Medium": require("@/assets/fonts/GoogleSans-Medium.ttf"),
    "GoogleSans-SemiBold": require("@/assets/fonts/GoogleSans-SemiBold.ttf"),
    "GoogleSans-Bold": require("@/assets/fonts/GoogleSans-Bold.ttf"),
    "GoogleSansCode-Regular": require("@expo-google-fonts/google-sans-code/400Regular/GoogleSansCode_400Regular.ttf"),
  });
  // Each weight is a font of its own here. Without a range of weights the browser would make bold ones bolder still.
  // It is set on the rules, because the browser makes the faces anew from them when the window's width changes.
  useLayoutEffect(() => {
    if (!loaded) return;
    for (const { cssRules } of document.styleSheets) {
      for (const rule of cssRules) {
        if (rule instanceof CSSFontFaceRule) rule.style.setProperty("font-weight", "100 900");
      }
    }
    void Promise.allSettled([...document.fonts].map((face) => face.load()));
  }, [loaded]);
  return loaded || error !== null;
};
