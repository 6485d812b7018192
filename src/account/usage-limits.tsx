import { useQuery } from "@tanstack/react-query";
import { View } from "react-native";

import { QO } from "@/api/queries";
import { Spinner } from "@/design/controls/spinner";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";

import { getUsageWindows } from "./usage";
import { UsageMeters } from "./usage-meters";

const CARD = "mx-5 mb-6 rounded-xl bg-muted p-4";

/** The account's usage as a card. There is none when there is nothing to say. */
export function UsageLimits() {
  const t = useText();
  const { data: status, isLoading, isError } = useQuery(QO.UserStatus);
  if (isLoading) {
    return (
      <View className={`${CARD} items-center`}>
        <Spinner />
      </View>
    );
  }
  if (isError || !status || getUsageWindows(status).length === 0) return null;
  return (
    <View className={`${CARD} gap-3`}>
      <Text role="heading" variant="footnote" weight="medium" tone="muted">
        {t("usage.planUsageLimits")}
      </Text>
      <UsageMeters status={status} />
    </View>
  );
}
