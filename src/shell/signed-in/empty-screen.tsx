import { useSegments } from "expo-router";
import { View } from "react-native";

import { Text } from "@/design/text/text";
import { useText, type TextKey } from "@/i18n";

/** Sheets have no header to carry their title. */
const SHEET_TITLES: Readonly<Record<string, TextKey>> = {
  "model-picker": "app.titles.model",
  sources: "app.titles.sources",
  "message-cost": "app.titles.messageCost",
  usage: "app.titles.usage",
};

/** A page with its title and nothing on it. */
export function EmptyScreen() {
  const t = useText();
  const title = SHEET_TITLES[useSegments().at(-1) ?? ""];
  return (
    <View className="flex-1 bg-background px-6 pt-8">
      {title && (
        <Text role="heading" variant="title-3" weight="semibold" tone="default">
          {t(title)}
        </Text>
      )}
    </View>
  );
}
