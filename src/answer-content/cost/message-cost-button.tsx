import { router } from "expo-router";
import Zap from "lucide-react-native/icons/zap";
import { Pressable, View } from "react-native";

import type { TurnUsage } from "@/api/records";
import { Icon } from "@/design/text/icon";
import { CHROME_MAX_FONT_SIZE_MULTIPLIER, Text } from "@/design/text/text";
import { useLocalized, useText } from "@/i18n";
import { formatShortNumber } from "@/i18n/numbers";
import { accountStore } from "@/utils/stores";

import { hasCost, totalQueries } from "./cost-rows";

/** What the cost sheet shows: the cost of the answer whose button was pressed last. */
export const useCostStore = accountStore<{ usage?: TurnUsage }>()(() => ({ usage: undefined }));

/** A number of queries beside the bolt that stands for them. */
export function QueryCount({ queries }: { queries: number }) {
  const short = useLocalized(formatShortNumber);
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
        {short(queries)}
      </Text>
    </View>
  );
}

/** Shows what an answer has cost, and opens the sheet with the details. */
export function MessageCostButton({ usage }: { usage?: TurnUsage }) {
  const t = useText();
  if (!hasCost(usage)) return null;
  const queries = totalQueries(usage);

  function showCost() {
    useCostStore.setState({ usage });
    router.navigate("/message-cost");
  }

  return (
    <Pressable
      role="button"
      aria-label={t("chat.cost.openLabel", { count: queries })}
      hitSlop={{ top: 8, bottom: 8, left: 4, right: 4 }}
      className="h-8 flex-row items-center rounded-full px-2 active:bg-muted"
      onPress={showCost}
    >
      <QueryCount queries={queries} />
    </Pressable>
  );
}
