import { Stack } from "expo-router";

import { BackButton } from "@/design/header/back-to-chat";
import { ICONS } from "@/design/header/icons";
import { useThemeColor } from "@/design/theme/colors";
import { useText } from "@/i18n";

import { useScreenOptions } from "./navigation-theme";

/** The drawer replaces the current screen by one of these, without an animation beneath its own. */
const FROM_DRAWER = { animation: "none", gestureEnabled: false } as const;

/** For screens that leave room for the system's buttons themselves. */
const FULL_WIDTH = { contentStyle: {} };

/** The messages scroll beneath the transparent header. */
const CHAT = {
  ...FULL_WIDTH,
  headerTitle: () => null,
  headerTransparent: true,
  headerStyle: { backgroundColor: "transparent" },
} as const;

export function StackLayout() {
  const t = useText();
  const screenOptions = useScreenOptions();
  const card = useThemeColor("card");
  const sheet = (...detents: number[]) =>
    ({
      presentation: "formSheet",
      contentStyle: { ...screenOptions.contentStyle, backgroundColor: card },
      sheetAllowedDetents: detents,
      sheetCornerRadius: 28,
      headerShown: false,
    }) as const;
  const close = () => <BackButton icon={ICONS.close} label={t("common.close")} />;
  return (
    <Stack screenOptions={screenOptions}>
      <Stack.Screen name="index" dangerouslySingular options={{ ...FROM_DRAWER, ...CHAT }} />
      <Stack.Screen name="chats" options={{ ...FROM_DRAWER, title: t("app.titles.chats") }} />
      <Stack.Screen name="projects" options={{ ...FROM_DRAWER, title: t("app.titles.projects") }} />
      <Stack.Screen name="folders" options={{ ...FROM_DRAWER, title: t("drawer.folders") }} />
      <Stack.Screen name="vault/index" options={{ ...FROM_DRAWER, title: t("app.titles.vault") }} />
      <Stack.Screen name="vault/file" options={{ title: "" }} />
      <Stack.Screen name="project/[id]/index" options={{ title: t("app.titles.project") }} />
      <Stack.Screen name="project/[id]/knowledge" options={{ title: t("app.titles.projectKnowledge") }} />
      <Stack.Screen name="project/[id]/members" options={{ title: t("app.titles.people") }} />
      <Stack.Screen name="project/[id]/share" options={{ title: t("app.titles.shareProject") }} />
      <Stack.Screen name="project/invitations" options={{ title: t("app.titles.invitations") }} />
      <Stack.Screen name="project/[id]/file" options={{ title: "" }} />
      <Stack.Screen name="project/[id]/chat" options={CHAT} />
      <Stack.Screen name="model-picker" options={{ title: t("app.titles.model"), ...sheet(0.65, 0.95) }} />
      <Stack.Screen name="sources" options={{ title: t("app.titles.sources"), ...sheet(0.5, 0.95) }} />
      <Stack.Screen name="message-cost" options={{ title: t("app.titles.messageCost"), ...sheet(0.4) }} />
      <Stack.Screen name="usage" options={{ title: t("app.titles.usage"), ...sheet(0.5, 0.95) }} />
      <Stack.Screen name="craft" options={{ title: "", headerLeft: close }} />
      <Stack.Screen name="(settings)" options={{ ...FULL_WIDTH, headerShown: false }} />
    </Stack>
  );
}
