import {
  getRemainingQueries,
  getUsagePercentage,
  getUsageTone,
  getUsageWindows,
  getWindowUsageState,
  type UsagePeriod,
  usesQueryCountUsage,
} from "@/account/usage";
import type { UserStatus } from "@/api/records";

export type UsageNotice = { period: UsagePeriod; tone: "warning" | "critical" } & (
  { kind: "limitReached" } | { kind: "queriesLeft"; count: number } | { kind: "percentLeft"; percent: number }
);

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

/**
 * For `refetchInterval`: while a limit is near or reached, the usage is loaded again when the limit is due to be reset.
 * If the server hasn't reset it by then, it is loaded every minute.
 */
export function usageRefetchInterval(status: UserStatus | undefined, now: number): number | false {
  const resets = getUsageWindows(status).flatMap((window) => {
    const { isExceeded, isReaching } = getWindowUsageState(window);
    return (isExceeded || isReaching) && window.resetsAt ? window.resetsAt - now : [];
  });
  if (resets.length === 0) return false;
  const next = Math.min(...resets);
  return next > 0 ? Math.min(next, DAY) : MINUTE;
}

/** The notice for the period whose limit is used up most. Null while that is far from its limit. */
export function usageNoticeOf(status: UserStatus | undefined, dismissed: ReadonlySet<UsagePeriod>): UsageNotice | null {
  const [window] = getUsageWindows(status)
    .filter(({ limit }) => limit > 0)
    .sort((a, b) => b.usage / b.limit - a.usage / a.limit);
  if (!status || !window || dismissed.has(window.period)) return null;

  const { period, limit, usage } = window;
  const percent = getUsagePercentage(limit, usage);
  const tone = getUsageTone(percent);
  const { isExceeded, isReaching } = getWindowUsageState(window);
  if (tone === "normal" || !(isExceeded || isReaching)) return null;
  if (isExceeded) return { kind: "limitReached", period, tone };

  const counter = usesQueryCountUsage(status.userPlan) ? status.features?.zephal : undefined;
  return counter
    ? { kind: "queriesLeft", period, tone, count: getRemainingQueries(counter.limit ?? 0, counter.usage ?? 0) }
    : { kind: "percentLeft", period, tone, percent: 100 - percent };
}
