import { useQuery } from "@tanstack/react-query";
import { View } from "react-native";

import { QO } from "@/api/queries";
import type { UserStatus } from "@/api/records";
import { Spinner } from "@/design/controls/spinner";
import { cn } from "@/design/text/cn";
import { Text } from "@/design/text/text";
import { useLocalized, useText } from "@/i18n";
import { formatPercent } from "@/i18n/numbers";
import { useNow } from "@/utils/clock";

import {
  describeUsageWindows,
  formatResetTime,
  getUsagePercentage,
  getUsageWindows,
  usageLabelOf,
  usageValueLabel,
} from "./usage";

type UsageMeterRowProps = {
  label: string;
  /** From 0 to 100. */
  percentage: number;
  isUnavailable?: boolean;
  resetsAt?: number;
  /** Shown instead of the percentage. */
  valueLabel?: string;
};

const FIGURES = { fontVariant: ["tabular-nums" as const] };
/** In percent, so that the bar is visible without any usage too. */
const MIN_BAR_WIDTH = 1;

/** A bar that shows how much of the allowance for one period is used. */
export function UsageMeterRow({ label, percentage, isUnavailable = false, resetsAt, valueLabel }: UsageMeterRowProps) {
  const t = useText();
  const now = useNow();
  const resetTime = useLocalized(formatResetTime);
  const writePercent = useLocalized(formatPercent);
  return (
    <View className={cn("gap-1.5", isUnavailable && "opacity-50")}>
      <View className="flex-row flex-wrap items-baseline justify-between gap-x-3 gap-y-0.5">
        <Text variant="subhead" weight="medium" tone="default" className="shrink-0">
          {label}
        </Text>
        <View className="shrink grow flex-row items-baseline justify-end gap-2">
          {resetsAt ? (
            <Text variant="footnote" tone="muted" className="shrink">
              {t("usage.renewsIn", { time: resetTime(resetsAt, now) })}
            </Text>
          ) : null}
          <Text variant="footnote" tone="default" className="shrink-0" style={FIGURES}>
            {valueLabel ?? writePercent(percentage)}
          </Text>
        </View>
      </View>
      <View className="h-1 overflow-hidden rounded-full bg-accent">
        <View
          className="h-full rounded-full bg-foreground"
          style={{ width: `${Math.max(percentage, MIN_BAR_WIDTH)}%` }}
        />
      </View>
    </View>
  );
}

/** A row for each metered period of the account. */
export function UsageMeters({ status }: { status: UserStatus }) {
  const t = useText();
  const valueLabel = useLocalized(usageValueLabel);
  return describeUsageWindows(getUsageWindows(status)).map(({ window, isUnavailable, resetsAt }) => (
    <UsageMeterRow
      key={window.period}
      label={t(`usage.periods.${window.period}`)}
      percentage={getUsagePercentage(window.limit, window.usage)}
      isUnavailable={isUnavailable}
      resetsAt={resetsAt}
      valueLabel={valueLabel(status, window)}
    />
  ));
}

const CARD = "mx-5 mb-6 rounded-xl bg-muted p-4";

/** The account's usage as a card. Nothing if it has no limits or they can't be loaded. */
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

/** The account's usage in one line, for a menu. */
export function useUsageLabel(): string | undefined {
  const labelOf = useLocalized(usageLabelOf);
  return labelOf(useQuery(QO.UserStatus).data);
}
