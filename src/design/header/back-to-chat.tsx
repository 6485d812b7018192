import { router, Stack, useIsFocused } from "expo-router";
import { View } from "react-native";

import { useText } from "@/i18n";
import { useBackPress } from "@/platform/interaction/back-press";

import type { IconGlyph } from "../text/icon";
import { HeaderButton } from "./header-button";
import { ICONS } from "./icons";

/** Back to the screen beneath, or to a new chat when there is none. */
export function backToChat(): void {
  if (router.canGoBack()) router.back();
  else router.replace("/");
}

type BackButtonProps = { icon?: IconGlyph; label?: string; onPress?: () => void };

/** Begins the header of every screen that sets no other `headerLeft`; the title follows at the same place everywhere. */
export function BackButton({ icon = ICONS.back, label, onPress = backToChat }: BackButtonProps) {
  const t = useText();
  return (
    <View className="mr-3">
      <HeaderButton icon={icon} label={label ?? t("common.back")} onPress={onPress} />
    </View>
  );
}

/**
 * For a screen that the drawer opened. Nothing lies beneath such a screen, so without this the system's back button
 * would leave the app.
 */
export function BackToChatButton({ onBack = backToChat }: { onBack?: () => void }) {
  useBackPress(useIsFocused(), onBack);
  return <Stack.Screen options={{ headerLeft: () => <BackButton onPress={onBack} /> }} />;
}
