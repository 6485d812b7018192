import Check from "lucide-react-native/icons/check";
import { Pressable, View } from "react-native";

import { Icon } from "@/design/text/icon";
import { Text } from "@/design/text/text";

type LanguageRowProps = { name: string; ownName?: string; isSelected: boolean; onPress: () => void };

export function LanguageRow({ name, ownName, isSelected, onPress }: LanguageRowProps) {
  return (
    <Pressable
      role="button"
      aria-selected={isSelected}
      className="min-h-14 flex-row items-center gap-3 px-5 py-2 active:bg-muted"
      onPress={onPress}
    >
      <View className="flex-1">
        <Text variant="body" tone="default">
          {name}
        </Text>
        {ownName !== undefined && ownName !== name && (
          <Text variant="footnote" tone="muted" className="self-start">
            {ownName}
          </Text>
        )}
      </View>
      {isSelected && <Icon icon={Check} className="size-5 text-foreground" />}
    </Pressable>
  );
}
