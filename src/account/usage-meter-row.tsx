import { View } from "react-native";

import { cn } from "@/design/text/cn";
import { Text } from "@/design/text/text";
import { useLocalized, useText } from "@/i18n";
import { useNow } from "@/utils/clock";

import { formatResetTime } from "./usage";

type UsageMeterRowProps = {
  label: string;
  /** From 0 to 100. */
  percentage: number;
  isUnavailable?: boolean;
  resetsAt?: number;
  /** In the place of the percentage. */
  valueLabel?: string;
};

const FIGURES = { fontVariant: ["tabular-nums" as const] };
/** Of the bar, so that a period without any use shows where it begins. */
const SLIVER = 1;

/** How much of one metered period is used. */
export function UsageMeterRow({
  label,
  percentage,
  isUnavailable = false,
  resetsAt,
  valueLabel = `${percentage}%`,
}: UsageMeterRowProps) {
  const t = useText();
  const now = useNow();
  const resetTime = useLocalized(formatResetTime);
  return (
    <View className={cn("gap-1.5", isUnavailable && "opacity-50")}>
      <View className="flex-row flex-wrap items-baseline justify-between gap-x-3 gap-y-0.5">
        <Text variant="subhead" weight="medium" tone="default" className="shrink-0">
          {label}
        </Text>
        <View className="shrink flex-row items-baseline gap-2">
          {resetsAt ? (
            <Text variant="footnote" tone="muted" className="shrink">
              {t("usage.renewsIn", { time: resetTime(resetsAt, now) })}
            </Text>
          ) : null}
          <Text variant="footnote" tone="default" className="shrink-0" style={FIGURES}>
            {valueLabel}
          </Text>
        </View>
      </View>
      <View className="h-1 overflow-hidden rounded-full bg-accent">
        <View className="h-full rounded-full bg-foreground" style={{ width: `${Math.max(percentage, SLIVER)}%` }} />
      </View>
    </View>
  );
}
