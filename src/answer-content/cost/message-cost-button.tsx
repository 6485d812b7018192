import { router } from "expo-router";
import { Pressable } from "react-native";

import type { TurnUsage } from "@/api/records";
import { useText } from "@/i18n";

import { hasCost, totalQueries } from "./cost-rows";
import { useCostStore } from "./cost-store";
import { QueryCount } from "./query-count";

/** Opens what an answer has cost. */
export function MessageCostButton({ usage }: { usage?: TurnUsage }) {
  const t = useText();
  if (!hasCost(usage)) return null;
  const queries = totalQueries(usage);

  function showCost() {
    useCostStore.setState({ usage });
    router.push("/message-cost");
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
