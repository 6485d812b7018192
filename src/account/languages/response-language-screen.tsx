import { useMutation } from "@tanstack/react-query";
import { router } from "expo-router";
import { ScrollView, View } from "react-native";

import { MO } from "@/api/mutations";
import type { ResponseLanguage } from "@/api/records";
import { LLM_LANGUAGES, useUserSettings } from "@/api/user-settings";
import { ListError, ListLoading } from "@/design/lists/list-states";
import { useText } from "@/i18n";
import { hapticSelect } from "@/utils/haptics";

import { LanguageRow } from "./language-row";
import { RESPONSE_LANGUAGE_NAMES } from "./response-language-names";

export function ResponseLanguageScreen() {
  return (
    <View className="flex-1 bg-background">
      <ResponseLanguages />
    </View>
  );
}

function ResponseLanguages() {
  const t = useText();
  const { data: settings, isLoading, isError, refetch } = useUserSettings();
  const update = useMutation(MO.UserSettingsUpdate);

  function choose(aiLanguage: ResponseLanguage) {
    hapticSelect();
    update.mutate({ body: { aiLanguage } });
    // With `router.back()` a double tap would go back twice.
    router.dismissTo("/(settings)/language-preferences");
  }

  if (isLoading) return <ListLoading />;
  if (isError || !settings) {
    return <ListError message={t("settings.languageLoadFailed")} onRetry={() => void refetch()} />;
  }
  const { aiLanguage: current = "AUTO" } = settings;
  return (
    <ScrollView contentContainerClassName="pt-2 pb-safe-offset-4">
      {LLM_LANGUAGES.map((language) => (
        <LanguageRow
          key={language}
          name={t(`account.responseLanguages.${language}`)}
          ownName={language === "AUTO" ? undefined : RESPONSE_LANGUAGE_NAMES[language]}
          isSelected={language === current}
          onPress={() => choose(language)}
        />
      ))}
    </ScrollView>
  );
}
