import { Stack, useIsFocused } from "expo-router";

import { useText } from "@/i18n";
import { useBackPress } from "@/platform/back-press";

import { backToChat } from "./back-to-chat";
import { HeaderButton } from "./header-button";
import { ICONS } from "./icons";

/**
 * The way back from a screen that the drawer opened. Nothing lies beneath such a screen, so without this the system's
 * back button would leave the app.
 */
export function BackToChatButton({ onBack = backToChat }: { onBack?: () => void }) {
  const t = useText();
  useBackPress(useIsFocused(), onBack);
  return (
    <Stack.Screen
      options={{ headerLeft: () => <HeaderButton icon={ICONS.back} label={t("common.back")} onPress={onBack} /> }}
    />
  );
}
