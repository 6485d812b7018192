import type { UserStatus } from "@/api/records";

import { usageLabelOf } from "./usage-label";

jest.mock("@/api/queries", () => ({}));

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
