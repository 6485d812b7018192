import { useQuery } from "@tanstack/react-query";

import { QO } from "@/api/queries";
import type { UserStatus } from "@/api/records";
import { t, useLocalized } from "@/i18n";

import {
  type UsageWindow,
  formatUsageBalance,
  showsUsageBalance,
  getBlockingWindow,
  getQueriesLeft,
  getUsagePercentage,
  getUsageWindows,
  usesQueryCountUsage,
} from "./usage";

/** What the account sees of a period: the queries left, amounts or, by default, the percentage. */
export function usageValueLabel(status: UserStatus, { usage, limit }: UsageWindow): string | undefined {
  if (usesQueryCountUsage(status.userPlan)) return t("usage.left", { count: getQueriesLeft(status) });
  return showsUsageBalance(status.userPlan) ? formatUsageBalance(usage, limit) : undefined;
}

/** The account's usage in a line: "3 queries left". */
export function usageLabelOf(status: UserStatus | undefined): string | undefined {
  const windows = getUsageWindows(status);
  const shown = windows.find(({ period }) => period === "daily") ?? windows[0];
  if (!status || !shown) return undefined;

  const blocking = getBlockingWindow(windows);
  if (blocking) return t(`usage.limitReached.${blocking.period}`);
  if (usesQueryCountUsage(status.userPlan)) return t("usage.queriesLeft", { count: getQueriesLeft(status) });
  return t(`usage.percentUsed.${shown.period}`, { percent: getUsagePercentage(shown.limit, shown.usage) });
}

export function useUsageLabel(): string | undefined {
  const labelOf = useLocalized(usageLabelOf);
  return labelOf(useQuery(QO.UserStatus).data);
}
