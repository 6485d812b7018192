import { Image } from "expo-image";
import { Text, View, type TextStyle } from "react-native";

import type { AppColorScheme } from "@/design/theme/appearance";

export const LETTERS = [..."Zephal"];
export const LOGO_WIDTH = 56;

/** Styles instead of classes, because the splash animates the letters' colour. */
export const LETTER_TYPE: TextStyle = { fontFamily: "GoogleSans-SemiBold", fontSize: 44, lineHeight: 52.8 };
export const LETTER_COLOR: Record<AppColorScheme, string> = { light: "#171717", dark: "#FAFAFA" };

export function Logo({ onShown }: { onShown?: () => void }) {
  return (
    <Image
      source={require("@/assets/images/splash.png")}
      contentFit="contain"
      style={{ width: LOGO_WIDTH, height: LOGO_WIDTH }}
      accessible={false}
      aria-hidden
      onLoadEnd={onShown}
    />
  );
}

/** Logo and name side by side, exactly as at the end of the splash. */
export function ZephalLockup({ scheme }: { scheme: AppColorScheme }) {
  return (
    <View accessible role="heading" aria-label="Zephal" className="flex-row items-center">
      <View className="mr-0.5">
        <Logo />
      </View>
      {LETTERS.map((letter, index) => (
        <Text key={letter + index} allowFontScaling={false} style={[LETTER_TYPE, { color: LETTER_COLOR[scheme] }]}>
          {letter}
        </Text>
      ))}
    </View>
  );
}
