import type { UserStatus } from "@/api/records";
import { t } from "@/i18n";
import { formatNumber, formatShortNumber } from "@/i18n/numbers";

export type UsagePeriod = "daily" | "weekly" | "monthly";
export type UsageWindow = { period: UsagePeriod; limit: number; usage: number; resetsAt?: number };
export type UsageWindowDescription = { isUnavailable: boolean; resetsAt?: number; window: UsageWindow };
export type UsageTone = "normal" | "warning" | "critical";

type UsageCounter = { limit?: number; usage?: number; used?: number; resetsAt?: number };

/** The share of the limit that is left when the app begins to warn. */
const WARNING_SHARE = 0.2;

/** What the plans limit. Those that aren't listed limit the cost. */
const METERED_BY: Readonly<Record<string, "queries" | "desktop" | undefined>> = {
  FREE: "queries",
  DESKTOP: "desktop",
  DESKTOP_PRO: "desktop",
};
const meterOf = (plan?: string) => (plan ? (METERED_BY[plan.toUpperCase()] ?? "cost") : "queries");

/** Whether the account has a number of queries a day. */
export const usesQueryCountUsage = (plan?: string): boolean => meterOf(plan) === "queries";
/** Whether the account sees amounts instead of a percentage. */
export const showsUsageBalance = (plan?: string): boolean => meterOf(plan) === "desktop";

function windowOf(period: UsagePeriod, counter?: UsageCounter): UsageWindow[] {
  if (!counter?.limit) return [];
  const usage = ("usage" in counter ? counter.usage : counter.used) ?? 0;
  return [{ period, limit: counter.limit, usage, resetsAt: counter.resetsAt }];
}

/** The account's limits, that of the shortest period first. */
export function getUsageWindows(status?: UserStatus): UsageWindow[] {
  if (!status) return [];
  const { userPlan, desktop, features, cost } = status;
  if (meterOf(userPlan) === "desktop" && desktop) {
    const longer = "weekly" in desktop ? windowOf("weekly", desktop.weekly) : windowOf("monthly", desktop.monthly);
    return [...windowOf("daily", desktop.daily), ...longer];
  }
  if (usesQueryCountUsage(userPlan)) return windowOf("daily", features?.zephal);
  return [...windowOf("daily", cost?.dailyUsage), ...windowOf("monthly", cost?.monthlyUsage)];
}

export const getRemainingQueries = (limit: number, usage: number): number => Math.max(0, limit - usage);

/** The queries left today; 0 for an account without such a limit. */
export function getQueriesLeft({ features }: UserStatus): number {
  const { limit = 0, usage = 0 } = features?.zephal ?? {};
  return getRemainingQueries(limit, usage);
}

export function getWindowUsageState({ limit, usage }: Pick<UsageWindow, "limit" | "usage">) {
  const remaining = getRemainingQueries(limit, usage);
  return { isExceeded: remaining === 0, isReaching: remaining > 0 && remaining <= WARNING_SHARE * limit };
}

/** Of the exceeded limits, the one that is reset last. The user has to wait for it. */
export function getBlockingWindow(windows: readonly UsageWindow[]): UsageWindow | undefined {
  return windows
    .filter((window) => getWindowUsageState(window).isExceeded)
    .reduce<UsageWindow | undefined>(
      (latest, window) => (latest && (latest.resetsAt ?? 0) >= (window.resetsAt ?? 0) ? latest : window),
      undefined,
    );
}

export function describeUsageWindows(windows: readonly UsageWindow[]): UsageWindowDescription[] {
  const blocking = getBlockingWindow(windows);
  return windows.map((window) =>
    blocking && (blocking.resetsAt ?? 0) > (window.resetsAt ?? 0)
      ? { isUnavailable: true, resetsAt: blocking.resetsAt, window }
      : { isUnavailable: getWindowUsageState(window).isExceeded, resetsAt: window.resetsAt, window },
  );
}

/** Rounded up, so that the first query already shows. */
export const getUsagePercentage = (limit: number, usage: number): number =>
  limit ? Math.min(Math.ceil((usage / limit) * 100), 100) : 0;

export function getUsageTone(percent: number): UsageTone {
  if (percent >= 90) return "critical";
  return percent >= 70 ? "warning" : "normal";
}

/** "1,024 / 2.5k" */
export function formatUsageBalance(used: number, limit: number): string {
  const shortLimit = formatShortNumber(Math.round(limit)).replace(/[KMB]$/, (unit) => unit.toLowerCase());
  return `${formatNumber(Math.round(used))} / ${shortLimit}`;
}

/** "1 week, 2 days": the time until `instant`, in its two largest units. */
export function formatResetTime(instant: number, now: number): string {
  const seconds = Math.max(0, Math.round((instant - now) / 1000));
  const hours = Math.round(seconds / 3600);
  const [first, second] = (
    [
      ["weeks", Math.floor(hours / 168)],
      ["days", Math.floor((hours % 168) / 24)],
      ["hours", hours % 24],
    ] as const
  )
    .filter(([, count]) => count > 0)
    .map(([unit, count]) => t(`usage.duration.${unit}`, { count }));
  if (first && second) return t("usage.duration.pair", { first, second });
  return first ?? t("usage.duration.lessThanAnHour");
}

/** The usage of a period as queries left or amounts; undefined for accounts that see the percentage. */
export function usageValueLabel(status: UserStatus, { usage, limit }: UsageWindow): string | undefined {
  if (usesQueryCountUsage(status.userPlan)) return t("usage.left", { count: getQueriesLeft(status) });
  return showsUsageBalance(status.userPlan) ? formatUsageBalance(usage, limit) : undefined;
}

/** The account's usage in one line: "3 queries left". */
export function usageLabelOf(status: UserStatus | undefined): string | undefined {
  const windows = getUsageWindows(status);
  const shown = windows.find(({ period }) => period === "daily") ?? windows[0];
  if (!status || !shown) return undefined;

  const blocking = getBlockingWindow(windows);
  if (blocking) return t(`usage.limitReached.${blocking.period}`);
  if (usesQueryCountUsage(status.userPlan)) return t("usage.queriesLeft", { count: getQueriesLeft(status) });
  return t(`usage.percentUsed.${shown.period}`, { percent: getUsagePercentage(shown.limit, shown.usage) });
}
