import { Stack } from "expo-router";

import { BackButton } from "@/design/header/back-to-chat";
import { ICONS } from "@/design/header/icons";
import { useText } from "@/i18n";
import { IS_INTERNAL_BUILD } from "@/platform/settings";

import { useScreenOptions } from "./navigation-theme";

/** Makes Back lead to the settings from a screen that was opened by a link. */
export const unstable_settings = { anchor: "settings" };

/** The settings' own stack, which closes as a whole. */
export function SettingsLayout() {
  const t = useText();
  const close = () => <BackButton icon={ICONS.close} label={t("common.close")} />;
  return (
    <Stack screenOptions={useScreenOptions()}>
      <Stack.Screen name="settings" options={{ title: t("settings.title"), headerLeft: close }} />
      <Stack.Screen name="profile" options={{ title: t("settings.profile") }} />
      <Stack.Screen name="delete-account" options={{ title: t("account.profile.deleteAccount") }} />
      <Stack.Screen name="delete-account-details" options={{ title: t("account.profile.deleteAccount") }} />
      <Stack.Screen name="language-preferences" options={{ title: t("settings.languagePreferences") }} />
      <Stack.Screen name="app-language" options={{ title: t("settings.appLanguage") }} />
      <Stack.Screen name="response-language" options={{ title: t("settings.responseLanguage") }} />
      <Stack.Screen name="shared-chats" options={{ title: t("settings.sharedChats") }} />
      {/* Only internal builds have it, because it redirects all requests with their tokens. */}
      <Stack.Protected guard={IS_INTERNAL_BUILD}>
        <Stack.Screen name="backend" options={{ title: t("settings.backend") }} />
      </Stack.Protected>
      <Stack.Screen name="shared-crafts" options={{ title: t("settings.sharedCrafts") }} />
    </Stack>
  );
}
