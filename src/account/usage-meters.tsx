import type { UserStatus } from "@/api/records";
import { useLocalized, useText } from "@/i18n";

import { describeUsageWindows, getUsagePercentage, getUsageWindows } from "./usage";
import { usageValueLabel } from "./usage-label";
import { UsageMeterRow } from "./usage-meter-row";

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
