/*
 * Sets up a person's starting state, counts usage against limits that renew with time, and lays
 * settings changes over stored ones. The routes read and write the person found in `me` directly,
 * so a change lasts as long as that object does. No timer runs: a counter is put back to 0 when
 * someone next reads or adds to it.
 */
import type * as api from "../src/api/generated/types.gen.ts";
import type { Api } from "./api.ts";
import { sendMail } from "./sign-in/mails.ts";
import type { Person } from "./state.ts";

const DAY = 24 * 60 * 60 * 1000;
/**
 * Hour 24 rolls over to 0:00 of the next day in the server's time zone.
 */
const nextMidnight = () => new Date().setHours(24, 0, 0, 0);

export const newPerson = (id: string): Person => ({
  id,
  status: {
    features: { zephal: { limit: 200, usage: 0, resetsAt: nextMidnight() } },
  },
  settings: {
    zephalMagic: { isEnabled: false },
    focusMode: { isEnabled: false },
    tasksMode: { isEnabled: true },
    webAccess: { isEnabled: true },
    aiLanguage: "AUTO",
  },
  folders: [],
  pinnedChatIds: [],
  vault: [],
});

/**
 * Hands out the stored counters themselves, not copies, so that callers can write to them. Those a
 * person lacks come out as undefined.
 */
const countersOf = ({ features, cost, desktop }: api.UserStatus) => [
  { counter: features?.zephal, days: 1 },
  { counter: cost?.dailyUsage, days: 1 },
  { counter: cost?.monthlyUsage, days: 30 },
  { counter: desktop?.daily, days: 1 },
  { counter: desktop?.weekly, days: 7 },
  { counter: desktop?.monthly, days: 30 },
];

/** The counters begin anew when their time has come. */
export function currentStatus({ status }: Person): api.UserStatus {
  for (const { counter, days } of countersOf(status)) {
    if (counter?.resetsAt && counter.resetsAt <= Date.now()) {
      // With 7 days, the new period ends six days after the coming midnight, so today counts as
      // its first day.
      Object.assign(counter, {
        usage: 0,
        resetsAt: nextMidnight() + (days - 1) * DAY,
      });
    }
  }
  return status;
}

export function countUsage(person: Person, queries: number): api.UserStatus {
  // Expired counters must be cleared first, or the next read would wipe the queries added here.
  const status = currentStatus(person);
  for (const { counter } of countersOf(status)) {
    if (counter) counter.usage = (counter.usage ?? 0) + queries;
  }
  return status;
}

/** Laid over the stored settings, one level deep. */
export function mergeSettings(
  settings: api.UserSettings,
  change: api.PostV2UserSettingsData["body"],
): api.UserSettings {
  const merged: Record<string, unknown> = { ...settings };
  for (const [key, value] of Object.entries(change)) {
    const before = merged[key];
    // A change of one field inside a group keeps the group's other fields. Lists, null and plain
    // values replace what was there.
    merged[key] = isRecord(before) && isRecord(value) ? { ...before, ...value } : value;
  }
  return merged as api.UserSettings;
}
const isRecord = (value: unknown): value is object =>
  typeof value === "object" && value !== null && !Array.isArray(value);

export function accountArea(on: Api) {
  on<api.GetV1UserStatusData, api.GetV1UserStatusResponses>("GET", "/v1/user/status", ({ me }) => currentStatus(me));

  on<api.GetV2UserSettingsData, api.GetV2UserSettingsResponses>("GET", "/v2/user/settings", ({ me }) => me.settings);

  on<api.PostV2UserSettingsData, api.PostV2UserSettingsResponses>(
    "POST",
    "/v2/user/settings",
    ({ me, body }) => (me.settings = mergeSettings(me.settings, body)),
  );
}
