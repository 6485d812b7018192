import type { UserStatus } from "@/api/records";

import {
  describeUsageWindows,
  formatResetTime,
  formatUsageBalance,
  getUsagePercentage,
  getUsageTone,
  getUsageWindows,
  getWindowUsageState,
  usageLabelOf,
} from "./usage";

const HOUR = 3_600_000;
const counter = (limit: number, usage: number, hours = 0) => ({ limit, usage, resetsAt: hours * HOUR });

test.each([
  {
    name: "an account without a plan counts queries",
    status: { features: { zephal: counter(50, 3) }, cost: { dailyUsage: counter(10, 1) } },
    windows: [["daily", 50, 3]],
  },
  {
    name: "a paid account has limits of cost for the day and the month; a limit of 0 means none",
    status: { userPlan: "PLUS", features: {}, cost: { dailyUsage: counter(0, 0), monthlyUsage: counter(100, 7) } },
    windows: [["monthly", 100, 7]],
  },
  {
    name: "a desktop account with a weekly limit has no monthly one",
    status: {
      userPlan: "DESKTOP",
      features: {},
      desktop: { daily: { limit: 5, used: 2 }, weekly: undefined, monthly: counter(9, 9) },
    },
    windows: [["daily", 5, 2]],
  },
])("$name", ({ status, windows }) => {
  const found = getUsageWindows(status as Parameters<typeof getUsageWindows>[0]);
  expect(found.map(({ period, limit, usage }) => [period, limit, usage])).toEqual(windows);
});

test("when the month's limit is exceeded, the day's is unavailable too until the month resets", () => {
  const day = { period: "daily", ...counter(10, 1, 5) } as const;
  const month = { period: "monthly", ...counter(100, 100, 480) } as const;
  expect(describeUsageWindows([day, month])).toEqual([
    { isUnavailable: true, resetsAt: 480 * HOUR, window: day },
    { isUnavailable: true, resetsAt: 480 * HOUR, window: month },
  ]);
  expect(
    describeUsageWindows([
      { ...day, usage: 10 },
      { ...month, usage: 1 },
    ]).map((it) => it.isUnavailable),
  ).toEqual([true, false]);
});

test.each([
  { limit: 1000, usage: 1, percent: 1, tone: "normal", isReaching: false, isExceeded: false },
  { limit: 100, usage: 79, percent: 79, tone: "warning", isReaching: false, isExceeded: false },
  { limit: 100, usage: 80, percent: 80, tone: "warning", isReaching: true, isExceeded: false },
  { limit: 1000, usage: 999, percent: 100, tone: "critical", isReaching: true, isExceeded: false },
  { limit: 100, usage: 120, percent: 100, tone: "critical", isReaching: false, isExceeded: true },
])("$usage of $limit is $percent percent, $tone", ({ limit, usage, percent, tone, ...state }) => {
  expect(getUsagePercentage(limit, usage)).toBe(percent);
  expect(getUsageTone(percent)).toBe(tone);
  expect(getWindowUsageState({ limit, usage })).toEqual(state);
});

test.each([
  [1024.4, 2500, "1,024 / 2.5k"],
  [0, 2_000_000, "0 / 2m"],
  [1, 9999, "1 / 10k"],
  [1, 999_999, "1 / 1m"],
])("%p of %p reads %p", (used, limit, text) => expect(formatUsageBalance(used, limit)).toBe(text));

test.each([
  [0.49, "less than an hour"],
  [0.5, "1 hour"],
  [23.7, "1 day"],
  [167.75, "1 week"],
  [197, "1 week, 1 day"],
  [173, "1 week, 5 hours"],
  [-4, "less than an hour"],
])("%p hours ahead reads %p", (hours, text) => expect(formatResetTime(hours * HOUR, 0)).toBe(text));

const queries = (usage: number): UserStatus => ({ features: { zephal: { limit: 50, usage } } });
const cost = (daily: number, monthly: number): UserStatus => ({
  userPlan: "PRO",
  cost: { dailyUsage: { limit: 100, usage: daily }, monthlyUsage: { limit: 100, usage: monthly, resetsAt: 1 } },
});

test.each([
  ["Queries are counted down", queries(47), "3 queries left"],
  ["to the last one", queries(49), "1 query left"],
  ["and to none", queries(50), "Daily limit reached"],
  ["The day shows, also when the month is fuller", cost(10, 42), "10% used today"],
  ["but not when the month is spent", cost(10, 100), "Monthly limit reached"],
  ["A week is enough", { userPlan: "DESKTOP", desktop: { weekly: { limit: 10, used: 3 } } }, "30% used this week"],
  ["Nothing metered, nothing to say", { userPlan: "PRO" }, undefined],
])("%s", (_, status, label) => expect(usageLabelOf(status)).toBe(label));
