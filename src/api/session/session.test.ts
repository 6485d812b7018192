import { MutationObserver, QueryClient } from "@tanstack/react-query";
import * as v from "valibot";

import { accountStorage } from "@/utils/storage";
import { accountStore, resetAccountStores } from "@/utils/stores";

import type { AuthService, AuthUser } from "../auth/auth-service";
import { ServiceError, SessionExpiredError, TimeoutError } from "../errors";
import { createSession } from "./create-session";
import type { AccountCalls } from "./session";

const ann: AuthUser = {
  uid: "ann",
  email: "ann@a.test",
  displayName: "Ann",
  photoURL: null,
  emailVerified: true,
  providerData: [{ providerId: "password" }],
  getIdToken: async () => "token",
};
const unverified: AuthUser = { ...ann, emailVerified: false };
const status = { userPlan: "free" };
const offline = new Error("Network request failed");
const refused = (code: string) => Object.assign(new Error(code), { code: `auth/${code}` });

/** A session with a fake sign-in service, Google chooser and server, which the test controls. */
function start({ google = true }: { google?: boolean } = {}) {
  const steps: string[] = [];
  let current: AuthUser | null = null;
  let listener: ((user: AuthUser | null) => void) | undefined;
  const enter = (user: AuthUser | null) => {
    current = user;
    listener?.(user);
  };

  const auth: AuthService = {
    currentUser: () => current,
    getIdToken: async () => current && "token",
    checkPassword: async () => ann,
    createAccount: async () => unverified,
    checkGoogleToken: async () => ({ user: ann, isNewUser: true }),
    setCurrentUser: async (user) => enter(user),
    setDisplayName: async () => {},
    reload: async () => {},
    sendVerificationEmail: async () => void steps.push("mail"),
    sendPasswordReset: async () => {},
    signOut: async () => enter(null),
    onUserChange: (next) => {
      listener = next;
      return () => (listener = undefined);
    },
  };
  const chooser = {
    checkPlayServices: async () => {},
    requestIdToken: async () => "id" as string | null,
    signOut: async () => {},
  };
  const fetchStatus = jest.fn(async () => {
    steps.push("status");
    return { data: status };
  });
  const account: AccountCalls = {
    initialize: async () => void steps.push("initialise"),
    deleteData: async () => void steps.push("delete data"),
    statusQuery: () => ({ queryKey: ["status"], queryFn: fetchStatus }),
  };

  const { useAuth, bindAuth } = createSession({
    auth,
    account,
    google: { isAvailable: google, load: async () => chooser },
  });
  const queryClient = new QueryClient({ defaultOptions: { queries: { retry: false, gcTime: Infinity } } });
  const kinds: string[] = [];
  useAuth.subscribe(({ state }) => kinds.push(state.kind));
  bindAuth(queryClient);

  return {
    act: useAuth.getState(),
    state: () => useAuth.getState().state,
    kinds,
    steps,
    auth,
    chooser,
    account,
    fetchStatus,
    queryClient,
    enter,
    /** Until everything that was started has come to rest. */
    settle: () => new Promise((resolve) => setTimeout(resolve, 5)),
  };
}

beforeEach(() => {
  jest.restoreAllMocks();
  jest.spyOn(console, "error").mockImplementation(() => {});
  resetAccountStores();
});

test("a user is let in once the status is there", async () => {
  const { enter, state, kinds, settle } = start();
  enter(ann);
  await settle();
  expect(kinds).toEqual(["booting", "hydrating", "authenticated"]);
  expect(state()).toEqual({ kind: "authenticated", user: ann, status });
});

test("a stored status lets a returning user in at once", async () => {
  const { enter, kinds, queryClient, fetchStatus, settle } = start();
  queryClient.setQueryData(["status"], { data: status }, { updatedAt: 1 });
  enter(ann);
  expect(kinds).toEqual(["booting", "authenticated"]);
  await settle();
  expect(fetchStatus).toHaveBeenCalledTimes(1);
});

test.each([
  ["a password account", unverified, "verifying"],
  ["a Google account", { ...unverified, providerData: [{ providerId: "google.com" }] }, "authenticated"],
])("%s with an unverified address is %3$s", async (_, user, kind) => {
  const { enter, state, settle } = start();
  enter(user);
  await settle();
  expect(state().kind).toBe(kind);
});

test("a status that arrives after the sign-out signs nobody in", async () => {
  const { enter, state, fetchStatus, settle, act } = start();
  let respond = (_: { data: typeof status }) => {};
  fetchStatus.mockReturnValue(new Promise((resolve) => (respond = resolve)));
  enter(ann);
  await act.signOut();
  respond({ data: status });
  await settle();
  expect(state()).toEqual({ kind: "signedOut" });
});

test("an expired session ends signed out, also when the sign-in service reports nothing more", async () => {
  const { enter, auth, kinds, fetchStatus, settle } = start();
  fetchStatus.mockImplementation(async () => {
    auth.currentUser = () => null;
    throw new SessionExpiredError();
  });
  enter(ann);
  await settle();
  expect(kinds).toEqual(["booting", "hydrating", "signedOut"]);
});

test("a failed status can be tried again", async () => {
  const { enter, act, state, fetchStatus, settle } = start();
  fetchStatus.mockRejectedValueOnce(offline);
  enter(ann);
  await settle();
  expect(state()).toEqual({ kind: "error", message: "Connection lost. Check your internet and try again." });
  await act.refreshStatus();
  expect(state().kind).toBe("authenticated");
});

test("a status request without a response times out, and can be tried again", async () => {
  jest.useFakeTimers();
  const { act, enter, state, fetchStatus } = start();
  fetchStatus.mockReturnValueOnce(new Promise(() => {}));
  enter(ann);
  await jest.advanceTimersByTimeAsync(29_000);
  expect(state()).toMatchObject({ kind: "hydrating" });
  await jest.advanceTimersByTimeAsync(1_000);
  expect(state()).toEqual({ kind: "error", message: "This is taking too long. Please try again." });
  const retried = act.refreshStatus();
  await jest.advanceTimersByTimeAsync(10);
  await retried;
  expect(state()).toMatchObject({ kind: "authenticated" });
});

test("signing out removes all data of the account, and never shows an error state", async () => {
  const { enter, act, kinds, queryClient, settle } = start();
  enter(ann);
  accountStorage.set("drawer", "secret");
  queryClient.setQueryData(["chat"], "secret");
  await act.signOut();
  await settle();
  expect(kinds).toEqual(["booting", "hydrating", "signedOut"]);
  expect(accountStorage.getAllKeys()).toEqual([]);
  expect(queryClient.getQueryCache().getAll()).toEqual([]);
});

const ben: AuthUser = { ...ann, uid: "ben" };

test.each([
  { name: "while the app runs", isRestart: false },
  { name: "between two starts", isRestart: true },
])("a user who replaces another $name gets none of their data", async ({ isRestart }) => {
  let { enter, queryClient, state, settle } = start();
  enter(ann);
  await settle();
  accountStorage.set("drawer", "secret");
  if (isRestart) ({ enter, queryClient, state, settle } = start());
  queryClient.setQueryData(["chat"], "secret");
  queryClient.setQueryData(["status"], { data: { userPlan: "ann's" } });
  enter(ben);
  await settle();
  expect(state()).toEqual({ kind: "authenticated", user: ben, status });
  expect(accountStorage.getString("drawer")).toBeUndefined();
  expect(queryClient.getQueryData(["chat"])).toBeUndefined();
  enter(null);
});

const useLetter = accountStore<{ text: string }>()(() => ({ text: "" }), {
  name: "letter",
  isUnsent: true,
  kept: { text: v.string() },
});
const DAY = 24 * 60 * 60 * 1000;

test.each([
  { name: "its user is back", days: 6, next: ann, text: "unsent" },
  { name: "another user signs in", days: 0, next: ben, text: "" },
  { name: "a week has passed", days: 7, next: ann, text: "" },
])("an expired session keeps only unsent data, until $name", async ({ days, next, text }) => {
  const now = jest.spyOn(Date, "now").mockReturnValue(100 * DAY);
  const first = start();
  first.enter(ann);
  await first.settle();
  useLetter.setState({ text: "unsent" });
  accountStorage.set("drawer", "secret");
  first.queryClient.setQueryData(["chat"], "secret");
  first.enter(null);
  expect(first.state()).toEqual({ kind: "signedOut", isExpired: true });
  expect(accountStorage.getAllKeys()).toEqual([]);
  expect(first.queryClient.getQueryCache().getAll()).toEqual([]);

  now.mockReturnValue((100 + days) * DAY);
  const { enter, act, settle } = start();
  enter(null);
  enter(next);
  await settle();
  expect(useLetter.getState().text).toBe(text);
  useLetter.setState({ text: "another" });
  await act.signOut();
  expect(useLetter.getState().text).toBe("");
});

test("a user who has confirmed the address while the app was closed is signed in at the start", async () => {
  const { auth, enter, kinds, settle } = start();
  auth.reload = async () => void (auth.currentUser = () => ann);
  enter(unverified);
  await settle();
  expect(kinds).toEqual(["booting", "verifying", "hydrating", "authenticated"]);
});

test("a refused sign-in says why", async () => {
  const { act, auth, state } = start();
  auth.checkPassword = async () => Promise.reject(refused("wrong-password"));
  await expect(act.signIn("ann@a.test", "x")).rejects.toThrow("The password is incorrect. Please try again.");
  expect(state()).toEqual({ kind: "signedOut" });
});

test("a new Google user gets an account before its status is asked for", async () => {
  const { act, steps, kinds, settle } = start();
  await act.signInWithGoogle();
  await settle();
  expect(steps).toEqual(["initialise", "status"]);
  expect(kinds).toEqual(["booting", "authenticating", "hydrating", "authenticated"]);
});

test("closing Google's account chooser is no error", async () => {
  const { act, chooser, state } = start();
  chooser.requestIdToken = async () => null;
  await act.signInWithGoogle();
  expect(state()).toEqual({ kind: "signedOut" });
});

test("a build without Google's component says so, and signs out without it", async () => {
  const { act, enter, state } = start({ google: false });
  await expect(act.signInWithGoogle()).rejects.toThrow(/Google sign.in requires the Zephal app/);
  enter(ann);
  await act.signOut();
  expect(state()).toEqual({ kind: "signedOut" });
});

test("a sign-up ends at the verification of the address", async () => {
  const { act, state, steps } = start();
  await act.signUp(" Ann ", " ann@a.test ", "secret12");
  expect(state()).toEqual({ kind: "verifying", user: unverified, emailSent: true });
  expect(steps).toEqual(["initialise", "mail"]);
});

test("a sign-up whose mail can't be sent continues to the screen that sends it again", async () => {
  const { act, auth, state } = start();
  auth.sendVerificationEmail = async () => Promise.reject(refused("too-many-requests"));
  await act.signUp("Ann", "ann@a.test", "secret12");
  expect(state()).toEqual({ kind: "verifying", user: unverified, emailSent: false });
});

type Act = ReturnType<typeof start>["act"];
const signUp = (act: Act) => act.signUp("Ann", "ann@a.test", "secret12");
const google = (act: Act) => act.signInWithGoogle();

test.each([
  { name: "a sign-up is", flow: signUp, again: signUp, kind: "verifying" },
  { name: "a sign-up is", flow: signUp, again: (act: Act) => act.signIn("ann@a.test", "secret12"), kind: "verifying" },
  { name: "Google's sign-up is", flow: google, again: google, kind: "authenticated" },
])("$name finished by the next attempt, also after a restart: $kind", async ({ flow, again, kind }) => {
  const first = start();
  first.account.initialize = async () => Promise.reject(offline);
  await expect(flow(first.act)).rejects.toThrow("Connection lost.");
  expect(first.state()).toEqual({ kind: "signedOut" });

  const { act, auth, steps, state, enter, settle } = start();
  enter(null);
  auth.createAccount = async () => Promise.reject(refused("email-already-in-use"));
  auth.checkPassword = async () => unverified;
  auth.checkGoogleToken = async () => ({ user: ann, isNewUser: false });
  await again(act);
  await settle();
  expect(state().kind).toBe(kind);
  enter(ann);
  await settle();
  expect(steps.filter((step) => step === "initialise")).toHaveLength(1);
  expect(steps.indexOf("initialise")).toBeLessThan(steps.indexOf("status"));
});

test("a cancelled sign-up that has created the account is completed by the next one", async () => {
  const { act, auth, state } = start();
  const first = signUp(act);
  act.cancelSignIn();
  await first;
  expect(auth.currentUser()).toBeNull();
  auth.createAccount = async () => Promise.reject(refused("email-already-in-use"));
  auth.checkPassword = async () => unverified;
  await signUp(act);
  expect(state()).toEqual({ kind: "verifying", user: unverified, emailSent: true });
});

test("signing up with the address of an existing account doesn't sign in to it", async () => {
  const { act, auth } = start();
  auth.createAccount = async () => Promise.reject(refused("email-already-in-use"));
  await expect(signUp(act)).rejects.toThrow("The email address is already in use");
  await expect(signUp(act)).rejects.toThrow("The email address is already in use");
});

test.each([
  { name: "signs up again", again: signUp },
  { name: "logs in", again: (act: Act) => act.signIn("ann@a.test", "secret12") },
])("who has an account, signs up by mistake, loses the connection and $name is let in", async ({ again }) => {
  const { act, account, auth, state, settle } = start();
  auth.createAccount = async () => Promise.reject(refused("network-request-failed"));
  await expect(signUp(act)).rejects.toThrow("network error");
  auth.createAccount = async () => Promise.reject(refused("email-already-in-use"));
  account.initialize = async () => Promise.reject(new ServiceError("Unable to create your Zephal account", 500));
  const rename = jest.spyOn(auth, "setDisplayName");
  await again(act);
  await settle();
  expect(state()).toEqual({ kind: "authenticated", user: ann, status });
  expect(rename).not.toHaveBeenCalled();
});

test("a user without an account on the server gets one", async () => {
  const { enter, fetchStatus, steps, state, settle } = start();
  fetchStatus.mockRejectedValueOnce(new ServiceError("Who?", 403, "USER_NOT_INITIALIZED"));
  enter(ann);
  await settle();
  expect(steps).toEqual(["initialise", "status"]);
  expect(state().kind).toBe("authenticated");
});

test.each([
  { name: "arrives", end: (arrive: (user: AuthUser) => void) => arrive(ann) },
  { name: "fails", end: (_: unknown, fail: (failure: Error) => void) => fail(offline) },
])("an attempt that $name after another has been made changes nothing", async ({ end }) => {
  const { act, auth, enter, kinds, state, settle } = start();
  enter(null);
  auth.checkPassword = () => new Promise((arrive, fail) => setTimeout(() => end(arrive, fail), 2));
  const first = act.signIn("ann@a.test", "x");
  act.cancelSignIn();
  expect(state()).toEqual({ kind: "signedOut" });
  auth.checkPassword = async () => ben;
  await act.signIn("ben@a.test", "x");
  await first;
  await settle();
  expect(state()).toMatchObject({ kind: "authenticated", user: ben });
  const attempts = ["authenticating", "signedOut", "authenticating", "hydrating", "authenticated"];
  expect(kinds).toEqual(["booting", "signedOut", ...attempts]);
});

test.each([
  { name: "succeeds", end: async () => {} },
  { name: "fails", end: async () => Promise.reject(offline) },
])("a deletion that $name late doesn't affect the next user", async ({ end }) => {
  const { act, account, enter, state, settle } = start();
  enter(ann);
  await settle();
  let finish = () => {};
  account.deleteData = () => new Promise((resolve) => (finish = () => resolve(end())));
  const hear = jest.fn();
  act.deleteAccount().then(hear, hear);
  await act.signOut();
  enter(ben);
  await settle();
  finish();
  await settle();
  expect(hear).not.toHaveBeenCalled();
  expect(state()).toMatchObject({ kind: "authenticated", user: ben });
});

test("a deletion whose response was lost has succeeded if the sign-in service no longer has the user", async () => {
  const now = jest.spyOn(Date, "now").mockReturnValue(100 * DAY);
  const { act, account, enter, state, settle } = start();
  const getIdToken = jest.fn(async () => "token");
  enter({ ...ann, getIdToken });
  await settle();
  useLetter.setState({ text: "unsent" });
  account.deleteData = async () => {
    now.mockReturnValue(100 * DAY + 10 * 60_000);
    getIdToken.mockImplementation(async () => {
      enter(null);
      throw refused("user-token-expired");
    });
    throw offline;
  };
  await act.deleteAccount();
  expect([state(), useLetter.getState().text]).toEqual([{ kind: "signedOut" }, ""]);
});

test.each([
  { deletion: "under way", end: () => new Promise<void>(() => {}), minutes: 1, text: "" },
  { deletion: "lost", end: () => new Promise<void>(() => {}), minutes: 10, text: "unsent" },
  {
    deletion: "cut off by a gateway",
    end: async () => Promise.reject(new ServiceError("late", 504)),
    minutes: 1,
    text: "",
  },
  { deletion: "refused", end: async () => Promise.reject(new ServiceError("no", 500)), minutes: 1, text: "unsent" },
  {
    deletion: "lost in the same run",
    end: () => Promise.reject(offline),
    minutes: 10,
    text: "unsent",
    restarts: false,
  },
])(
  "a session that ends after a deletion that was $deletion leaves the text '$text'",
  async ({ end, minutes, text, restarts = true }) => {
    const now = jest.spyOn(Date, "now").mockReturnValue(100 * DAY);
    const first = start();
    first.enter(ann);
    await first.settle();
    useLetter.setState({ text: "unsent" });
    first.account.deleteData = end;
    first.act.deleteAccount().catch(() => {});
    await first.settle();

    now.mockReturnValue(100 * DAY + minutes * 60_000);
    const { enter, state, settle } = restarts ? start() : first;
    if (restarts) enter(ann);
    await settle();
    expect(state().kind).toBe("authenticated");
    enter(null);
    expect(useLetter.getState().text).toBe(text);
  },
);

test("an expired session deletes no account, and isn't mistaken for a deleted one", async () => {
  const { act, account, enter, settle } = start();
  enter({ ...ann, getIdToken: async () => Promise.reject(refused("user-token-expired")) });
  await settle();
  account.deleteData = jest.fn(async () => Promise.reject(offline));
  await expect(act.deleteAccount()).rejects.toThrow("Your session has expired.");
  expect(account.deleteData).not.toHaveBeenCalled();
});

test.each([
  { name: "a deletion", type: "delete", limit: 30_000, failure: new TimeoutError() },
  { name: "another change", type: "pin", limit: 5000 },
])("a sign-out waits for $name, but not for ever", async ({ type, limit, failure }) => {
  jest.useFakeTimers();
  const { act, enter, queryClient, state, kinds } = start();
  enter(ann);
  await jest.advanceTimersByTimeAsync(5);
  const done: string[] = [];
  const change = (name: string, ms: number) =>
    void new MutationObserver(queryClient, {
      scope: { id: "chats" },
      meta: { changesOf: () => [{ type }] },
      mutationFn: () => new Promise((resolve) => setTimeout(() => resolve(done.push(name)), ms)),
    }).mutate();
  change("first", 1000);
  change("second", 1000);
  change("endless", 1_000_000);
  const ended = act.signOut().catch((reason: Error) => reason);
  await jest.advanceTimersByTimeAsync(limit - 100);
  expect(state()).toEqual({ kind: "booting" });
  expect(done).toEqual(["first", "second"]);
  await jest.advanceTimersByTimeAsync(200);
  expect(kinds.slice(-2)).toEqual(["booting", "signedOut"]);
  expect(await ended).toEqual(failure);
});

test("a deletion succeeds even if the sign-out fails", async () => {
  const { act, enter, auth, state, settle } = start();
  enter(ann);
  await settle();
  auth.signOut = async () => Promise.reject(new Error("no room to store anything"));
  await act.deleteAccount();
  expect(state()).toEqual({ kind: "signedOut" });
});

test("a new name is saved also when the token can't be renewed", async () => {
  const { act, enter, settle } = start();
  enter({ ...ann, getIdToken: async () => Promise.reject(offline) });
  await settle();
  await expect(act.updateName("Anna")).resolves.toBeUndefined();
});

test("a new name is saved again when the response may have been lost, but only once", async () => {
  const { act, enter, auth, settle } = start();
  enter(ann);
  await settle();
  const save = jest.spyOn(auth, "setDisplayName");
  save.mockRejectedValueOnce(refused("network-request-failed"));
  await expect(act.updateName("Anna")).resolves.toBeUndefined();
  save.mockRejectedValue(refused("network-request-failed"));
  await expect(act.updateName("Anne")).rejects.toThrow("network error");
  expect(save.mock.calls.map(([, name]) => name)).toEqual(["Anna", "Anna", "Anne", "Anne"]);
});

test("a refused deletion signs nobody out", async () => {
  const { act, enter, account, state, settle } = start();
  enter(ann);
  await settle();
  account.deleteData = async () => Promise.reject(new ServiceError("no", 500));
  await expect(act.deleteAccount()).rejects.toBeInstanceOf(ServiceError);
  expect(state().kind).toBe("authenticated");
});

test.each([
  ["user-not-found", undefined],
  ["too-many-requests", "Too many requests. Please try again later."],
  ["quota-exceeded", "It seems like we are facing some issue"],
])("a password reset that fails with %s shows %p", async (code, text) => {
  const { act, auth } = start();
  auth.sendPasswordReset = async () => Promise.reject(refused(code));
  const reset = act.sendPasswordReset("ann@a.test");
  await (text ? expect(reset).rejects.toThrow(text) : expect(reset).resolves.toBeUndefined());
});
