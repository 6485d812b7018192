import { router, Stack, useIsFocused } from "expo-router";
import { View } from "react-native";

import { useText } from "@/i18n";
import { useBackPress } from "@/platform/interaction/back-press";

import type { IconGlyph } from "../text/icon";
import { HeaderButton } from "./header-button";
import { ICONS } from "./icons";

/** Goes back to the previous screen, or to a new chat if there is none. */
export function backToChat(): void {
  if (router.canGoBack()) router.back();
  else router.replace("/");
}

type BackButtonProps = { icon?: IconGlyph; label?: string; onPress?: () => void };

/** The default `headerLeft` of all screens. */
export function BackButton({ icon = ICONS.back, label, onPress = backToChat }: BackButtonProps) {
  const t = useText();
  return (
    <View className="mr-3">
      <HeaderButton icon={icon} label={label ?? t("common.back")} onPress={onPress} />
    </View>
  );
}

/**
 * For screens that the drawer opens. They have no previous screen, so without this the system's back button would leave
 * the app.
 */
export function BackToChatButton({ onBack = backToChat }: { onBack?: () => void }) {
  useBackPress(useIsFocused(), onBack);
  return <Stack.Screen options={{ headerLeft: () => <BackButton onPress={onBack} /> }} />;
}
