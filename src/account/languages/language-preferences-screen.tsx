import { ScrollView } from "react-native";

import { useUserSettings } from "@/api/user-settings";
import { Row } from "@/design/lists/row";
import { Section } from "@/design/lists/section";
import { LANGUAGE_NAMES, useInterfaceLanguage, useText } from "@/i18n";

export function LanguagePreferencesScreen() {
  return (
    <ScrollView className="flex-1 bg-background" contentContainerClassName="pt-4 pb-safe-offset-4">
      <LanguagePreferences />
    </ScrollView>
  );
}

function LanguagePreferences() {
  const t = useText();
  const language = useInterfaceLanguage();
  const { data: settings } = useUserSettings();
  return (
    <Section>
      <Row
        label={t("settings.appLanguage")}
        description={t("settings.appLanguageDescription")}
        value={LANGUAGE_NAMES[language]}
        href="/(settings)/app-language"
      />
      <Row
        label={t("settings.responseLanguage")}
        description={t("settings.responseLanguageDescription")}
        value={settings && t(`account.responseLanguages.${settings.aiLanguage ?? "AUTO"}`)}
        href="/(settings)/response-language"
      />
    </Section>
  );
}
