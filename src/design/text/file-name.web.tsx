import { View } from "react-native";

import { cn } from "./cn";
import type { FileNameProps } from "./file-name";
import { Text } from "./text";

/** Letters that always show at the end. */
const END = 9;

/** A browser cuts a text at its end only, so the end of the name is a text of its own. */
export function FileName({ children, className, ...look }: FileNameProps) {
  const letters = [...children];
  return (
    <View className={cn("flex-row", className)}>
      <Text numberOfLines={1} className="shrink whitespace-pre" {...look}>
        {letters.slice(0, -END).join("")}
      </Text>
      <Text className="shrink-0 whitespace-pre" {...look}>
        {letters.slice(-END).join("")}
      </Text>
    </View>
  );
}
