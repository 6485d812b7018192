/*
 * Serves what belongs to the account as a whole: usage, settings, change of address, deletion,
 * survey answers and replies to open questions. Handlers work on the live objects in the server's
 * state, and errors thrown here become responses elsewhere. `accountSetup` stands apart from the
 * other routes because it creates the very user whom they require.
 */
import { Hono } from "hono";

import type * as api from "../../src/api/generated/types.gen.ts";
import { type AddOperation, type Env, found, HttpError } from "../api.ts";
import { accountByEmail, checkToken } from "../sign-in/accounts.ts";
import { sendMail } from "../sign-in/mails.ts";
import type { User, Server, State } from "../state.ts";

const DAY = 24 * 60 * 60 * 1000;
/**
 * `setHours` returns the time in milliseconds, which compares directly with `Date.now()`.
 */
const nextMidnight = () => new Date().setHours(24, 0, 0, 0);

/**
 * Starts with a single counter. The others that `countersOf` looks for are counted only once the
 * status holds them.
 */
export const newUser = (id: string): User => ({
  id,
  status: { features: { zephal: { limit: 200, usage: 0, resetsAt: nextMidnight() } } },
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
 * `days` is the length of a counter's period, today included.
 */
const countersOf = ({ features, cost, desktop }: api.UserStatus) => [
  { counter: features?.zephal, days: 1 },
  { counter: cost?.dailyUsage, days: 1 },
  { counter: cost?.monthlyUsage, days: 30 },
  { counter: desktop?.daily, days: 1 },
  { counter: desktop?.weekly, days: 7 },
  { counter: desktop?.monthly, days: 30 },
];

/** The usage so far. A counter whose period is over starts again at 0. */
export function currentStatus({ status }: User): api.UserStatus {
  for (const { counter, days } of countersOf(status)) {
    // A counter without `resetsAt` is never cleared and just keeps growing.
    if (counter?.resetsAt && counter.resetsAt <= Date.now()) {
      // Changes the stored counter in place, so even a GET of the status can write. A monthly
      // counter that ran out gets the coming midnight plus 29 days.
      Object.assign(counter, { usage: 0, resetsAt: nextMidnight() + (days - 1) * DAY });
    }
  }
  return status;
}

export function countUsage(user: User, queries: number): api.UserStatus {
  // A counter at 200 whose period is over thus ends at 1 after one query, not at 201. The limit
  // isn't checked here.
  const status = currentStatus(user);
  for (const { counter } of countersOf(status)) {
    if (counter) counter.usage = (counter.usage ?? 0) + queries;
  }
  return status;
}

/** Merges a change into the stored settings, one level deep. */
export function mergeSettings(
  settings: api.UserSettings,
  change: api.PostV2UserSettingsData["body"],
): api.UserSettings {
  // The copy leaves the stored settings untouched until the caller assigns the result.
  const merged: Record<string, unknown> = { ...settings };
  for (const [key, value] of Object.entries(change)) {
    const before = merged[key];
    // With `focusMode` sent as a group, its fields are merged into the old group. `aiLanguage` is
    // text and is simply replaced.
    merged[key] = isRecord(before) && isRecord(value) ? { ...before, ...value } : value;
  }
  return merged as api.UserSettings;
}
/**
 * `typeof` says "object" for null and arrays too, and spreading an array into a group would turn
 * its indexes into keys.
 */
const isRecord = (value: unknown): value is object =>
  typeof value === "object" && value !== null && !Array.isArray(value);

function deleteAccount(state: State, me: User) {
  // Has to be read before the account goes, since projects know their members by address and not
  // by id.
  const email = state.accounts.get(me.id)?.email;
  for (const project of state.projects.values()) {
    project.members = project.members.filter((member) => member.email !== email);
  }
  for (const items of [state.chats, state.projects, state.sharedChats, state.sharedCrafts]) {
    // A Map allows the current entry to be deleted while it is being walked through.
    for (const [id, { ownerId }] of items) if (ownerId === me.id) items.delete(id);
  }
  state.users.delete(me.id);
  state.accounts.delete(me.id);
}

export function accountArea(on: AddOperation) {
  on<api.GetV1UserStatusData, api.GetV1UserStatusResponses>("GET", "/v1/user/status", ({ me }) => currentStatus(me));

  on<api.GetV2UserSettingsData, api.GetV2UserSettingsResponses>("GET", "/v2/user/settings", ({ me }) => me.settings);

  on<api.PostV2UserSettingsData, api.PostV2UserSettingsResponses>(
    "POST",
    "/v2/user/settings",
    ({ me, body }) => (me.settings = mergeSettings(me.settings, body)),
  );

  on<api.DeleteV1UserAccountData, api.DeleteV1UserAccountResponses>("DELETE", "/v1/user/account", ({ state, me }) =>
    deleteAccount(state, me),
  );

  on<api.PostV1UserEmailVerificationData, api.PostV1UserEmailVerificationResponses>(
    "POST",
    "/v1/user/email/verification",
    ({ server, account, body: { newEmail } }) => {
      // Nothing changes on the account yet. The mail goes to the present address and carries the
      // new one along.
      if (accountByEmail(server.state, newEmail)) throw new HttpError(409, "EMAIL_EXISTS", "This address is taken.");
      sendMail(server, { to: account.email, kind: "VERIFY_AND_CHANGE_EMAIL", newEmail });
    },
  );

  // `push` returns the new length, and `void` keeps that number out of the response.
  on<api.PostV1UserSurveyCollectSurveyDataData, api.PostV1UserSurveyCollectSurveyDataResponses>(
    "POST",
    "/v1/user/survey/collect-survey-data",
    ({ state, body }) => void state.surveyAnswers.push(body),
  );

  on<api.PostV1ThreadMessageData, api.PostV1ThreadMessageResponses>(
    "POST",
    "/v1/thread/message",
    ({ state, body: { event } }) => {
      // The map holds one function for each open question, and calling it passes the answer on. As
      // the entry is removed first, a second answer to the same question gets a 404.
      const resolveConsent = found(state.consents.get(event.data.ircid), "NOT_FOUND", "question");
      state.consents.delete(event.data.ircid);
      resolveConsent(event);
    },
  );
}

/** The cloud function that the app calls after a sign-up. Without that call, every API request gets a 403. */
export function accountSetup(server: Server): Hono<Env> {
  const app = new Hono<Env>();
  app.get("/initFirebaseUser", (c) => {
    const { state } = server;
    // The token comes in the query here, not in the `authorization` header as for the API.
    const check = checkToken(state, c.req.query("firebaseToken") ?? "");
    if ("problem" in check) throw new HttpError(401, check.problem, "The token is not valid.");
    const { localId } = check.account;
    // The call may be repeated. Without this check, a second one would replace the user's
    // settings, folders and vault with new ones.
    if (!state.users.has(localId)) state.users.set(localId, newUser(localId));
    return c.json({ data: {} });
  });
  return app;
}
