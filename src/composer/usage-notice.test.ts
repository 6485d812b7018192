/*
 * Checks which usage notice a status leads to, and when the status is loaded again. Both functions
 * take plain values, the dismissed periods and the current time included, so no server or timer is
 * needed. The helpers build only the fields that are read and cast the rest away.
 */
import type { UserStatus } from "@/api/records";

import { usageRefetchInterval, usageNoticeOf } from "./usage-notice";

/**
 * With limits of 100 the usage reads as a percentage.
 */
const cost = (daily: number, monthly = 0) =>
  ({
    userPlan: "PLUS",
    features: {},
    cost: { dailyUsage: { limit: 100, usage: daily }, monthlyUsage: { limit: 100, usage: monthly } },
  }) as unknown as UserStatus;
/**
 * Usage counted in queries instead of cost: 9 of 10 leaves one.
 */
const queries = (usage: number) => ({ features: { zephal: { limit: 10, usage } } }) as unknown as UserStatus;

// At 99.5 the notice already says 0 percent left, but the limit counts as reached only at 100.
test.each([
  { name: "far from the limit", status: cost(75), notice: null },
  { name: "near it", status: cost(80), notice: { kind: "percentLeft", percent: 20, tone: "warning" } },
  { name: "almost there", status: cost(99.5), notice: { kind: "percentLeft", percent: 0, tone: "critical" } },
  { name: "reached", status: cost(100), notice: { kind: "limitReached", period: "daily", tone: "critical" } },
  { name: "the most used counts", status: cost(80, 95), notice: { period: "monthly", percent: 5 } },
  { name: "counted in queries", status: queries(9), notice: { kind: "queriesLeft", count: 1, tone: "critical" } },
])("$name", ({ status, notice }) => {
  const found = usageNoticeOf(status, new Set());
  // A partial match, so a case lists just the fields it is about.
  if (notice) expect(found).toMatchObject(notice);
  else expect(found).toBeNull();
});

test("a dismissed period has no notice, another one has", () => {
  const dismissed = new Set(["daily"] as const);
  // The dismissed daily period is the most used one here. The notice is then left out, not
  // replaced by one for the next period.
  expect(usageNoticeOf(cost(100), dismissed)).toBeNull();
  expect(usageNoticeOf(cost(85, 90), dismissed)).toMatchObject({ period: "monthly" });
});

const HOUR = 3_600_000;
// The earliest reset of a limit that is near or reached decides. With 5 and 500 hours to go that
// is 5 hours; 500 hours alone are capped at a day. A reset that is already 0.1 hours overdue gives
// one minute.
test.each([
  { name: "when its day ends", daily: [100, 5], monthly: [100, 500], ms: 5 * HOUR },
  { name: "once a day at least", daily: [1, 5], monthly: [90, 500], ms: 24 * HOUR },
  { name: "every minute when the server is late", daily: [100, -0.1], monthly: [1, 500], ms: HOUR / 60 },
  { name: "never while all limits are far", daily: [1, 5], monthly: [1, 500], ms: false },
])("a status is asked for again $name", ({ daily, monthly, ms }) => {
  // Hours are counted from 1e12, which is also passed as the current time. A negative number is a
  // reset in the past.
  const counter = ([usage = 0, hours = 0]: number[]) => ({ limit: 100, usage, resetsAt: 1e12 + hours * HOUR });
  const status = { userPlan: "PLUS", cost: { dailyUsage: counter(daily), monthlyUsage: counter(monthly) } };
  expect(usageRefetchInterval(status, 1e12)).toBe(ms);
});
