/*
 * Draws a number of queries in short form next to a filled bolt, on one line that doesn't shrink
 * when the label beside it needs room.
 */
import Zap from "lucide-react-native/icons/zap";
import { View } from "react-native";

import { Icon } from "@/design/text/icon";
import { CHROME_MAX_FONT_SIZE_MULTIPLIER, Text } from "@/design/text/text";

import { formatCount } from "./format-count";

/** A number of queries beside the bolt that stands for them. */
export function QueryCount({ queries }: { queries: number }) {
  // `formatCount` shortens the number without regard to the language, so 1250 reads "1.3K". Digits
  // of equal width keep counts aligned between rows.
  return (
    <View className="shrink-0 flex-row items-center gap-1">
      <Icon icon={Zap} filled className="size-3 text-muted-foreground" />
      <Text
        variant="footnote"
        tone="muted"
        numberOfLines={1}
        maxFontSizeMultiplier={CHROME_MAX_FONT_SIZE_MULTIPLIER}
        style={{ fontVariant: ["tabular-nums"] }}
      >
        {formatCount(queries)}
      </Text>
    </View>
  );
}
