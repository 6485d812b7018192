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

/** In how many milliseconds a limit that is near or reached may have been renewed. Clocks differ, so it may take longer. */
export function untilRenewal(status: UserStatus | undefined, now: number): number | false {
  const resets = getUsageWindows(status).flatMap((window) => {
    const { isExceeded, isReaching } = getWindowUsageState(window);
    return (isExceeded || isReaching) && window.resetsAt ? window.resetsAt - now : [];
  });
  if (resets.length === 0) return false;
  const next = Math.min(...resets);
  return next > 0 ? Math.min(next, DAY) : MINUTE;
}

/** What to say about the most used window, once it comes close to its limit. */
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
