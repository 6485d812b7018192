import { ScrollView } from "react-native";

import {
  INTERFACE_LANGUAGES,
  LANGUAGE_NAMES,
  setAppLanguage,
  useInterfaceLanguage,
  type InterfaceLanguage,
} from "@/i18n";
import { hapticSelect } from "@/utils/haptics";

import { LanguageRow } from "./language-row";

function choose(language: InterfaceLanguage) {
  hapticSelect();
  setAppLanguage(language);
}

export function AppLanguageScreen() {
  const current = useInterfaceLanguage();
  return (
    <ScrollView className="flex-1 bg-background" contentContainerClassName="pt-2 pb-safe-offset-4">
      {INTERFACE_LANGUAGES.map((language) => (
        <LanguageRow
          key={language}
          name={LANGUAGE_NAMES[language]}
          isSelected={language === current}
          onPress={() => choose(language)}
        />
      ))}
    </ScrollView>
  );
}
