/*
 * Runs one real session against a running sign-in service, from sign-up to deletion and token
 * renewal. `beforeAll` starts or picks the service, points the settings to it, loads the modules
 * and fills the shared variables. The tests act through `act`, fetch mailed codes with
 * `mailedCode` as a user would from the mailbox, and look at `state()`. They share the session, so
 * each leaves it signed out for the next.
 */
import { spawn, type ChildProcess } from "node:child_process";

import { QueryClient } from "@tanstack/react-query";
import { applyActionCode, confirmPasswordReset, deleteUser, getAuth } from "firebase/auth";

import type { AuthService } from "../auth/auth-service";
import type { AuthStore } from "./create-session";
import type { AccountCalls, AuthState } from "./session";

/**
 * The sign-in service under test, an official emulator, say. Unless one is named, the stand-in server of `backend/`
 * plays this and the backend.
 */
const namedService = process.env.AUTH_SERVICE_URL;
const PROJECT = "demo-zephal";
const PASSWORD = "secret12";

let backend: ChildProcess | undefined;
let signInUrl: string;
let auth: AuthService;
let act: AuthStore;
let state: () => AuthState;
let reached: (kind: AuthState["kind"]) => Promise<AuthState>;
let googleAccount: string | null;

/**
 * Runs the server in a Node process of its own and resolves to its address. Port 0 lets the system
 * pick a free port, so the address is known only once the child sends it.
 */
function startBackend(): Promise<string> {
  const program = `
    import { start } from "./backend/server.ts";
    const { url } = await start({ port: 0, craftPort: 0 });
    process.on("disconnect", () => process.exit());
    process.send(url);
  `;
  // The "ipc" channel gives the child `process.send`. It also closes when this process ends, and
  // the child's "disconnect" handler then exits, so no server is left running.
  const child = spawn(process.execPath, ["--input-type=module", "-e", program], {
    stdio: ["ignore", "ignore", "inherit", "ipc"],
  });
  backend = child;
  // Whichever comes first decides. The exit after a successful start changes nothing, because the
  // promise is settled by then.
  return new Promise((resolve, reject) => {
    child.once("message", (url) => resolve(String(url)));
    child.once("exit", () => reject(new Error("The stand-in server did not start")));
  });
}

/** A named sign-in service comes without the server, so this does what the server would do to the account. */
const accountsWithoutBackend: AccountCalls = {
  initialize: async () => {},
  deleteData: () => deleteUser(getAuth().currentUser!),
  // An empty status will do: the tests ask only that the state holds some object.
  statusQuery: () => ({ queryKey: ["status"], queryFn: async () => ({ data: {} }) }),
};

// The order matters: address, settings, modules, session, binding. The imports of these modules at
// the top are for types only and load nothing, so `requireActual` below is what loads them, after
// the settings are in place.
beforeAll(async () => {
  signInUrl = namedService || (await startBackend());
  process.env.EXPO_PUBLIC_FIREBASE_PROJECT_ID = PROJECT;
  process.env.EXPO_PUBLIC_FIREBASE_AUTH_EMULATOR_URL = signInUrl;
  process.env.EXPO_PUBLIC_VEXOR_BASE_URL = `${signInUrl}/vexor/api`;
  process.env.EXPO_PUBLIC_CLOUD_FUNCTION_BASE_URL = `${signInUrl}/functions`;

  // The settings are read when these load.
  const { authService } = jest.requireActual<typeof import("../auth/auth-service")>("../auth/auth-service");
  const { accountCalls } = jest.requireActual<typeof import("./account-calls")>("./account-calls");
  const { createSession } = jest.requireActual<typeof import("./create-session")>("./create-session");

  auth = authService;
  const { useAuth, bindAuth } = createSession({
    auth,
    google: {
      isAvailable: true,
      load: async () => ({
        checkPlayServices: async () => {},
        requestIdToken: async () => googleAccount,
        signOut: async () => {},
      }),
    },
    account: namedService ? accountsWithoutBackend : accountCalls,
  });
  act = useAuth.getState();
  state = () => useAuth.getState().state;
  // Resolves at once if the state is already of this kind, otherwise at the change that brings it.
  // It does not reject, so a state that fails to come shows as a test that runs out of time.
  reached = (kind) =>
    new Promise((resolve) => {
      const check = () => state().kind === kind && resolve(state());
      useAuth.subscribe(check);
      check();
    });
  // Without retries a failed query fails at once, and an infinite `gcTime` sets no timer that
  // could outlast the tests.
  bindAuth(new QueryClient({ defaultOptions: { queries: { retry: false, gcTime: Infinity } } }));
  // Binding begins with "booting"; the first test may start only when the service has reported
  // that nobody is signed in.
  await reached("signedOut");
}, 30_000);

afterAll(() => backend?.kill());

/**
 * The time keeps addresses apart between runs, as a named service may still know the earlier ones;
 * the counter does so within the same millisecond.
 */
let count = 0;
const newAddress = () => `user-${Date.now()}-${count++}@example.com`;

/** The code in the mail that the sign-in service would have sent last. */
async function mailedCode(email: string, requestType: "VERIFY_EMAIL" | "PASSWORD_RESET"): Promise<string> {
  // The service lists the codes of every account, so they are filtered by address and kind. The
  // last match is the newest; if there is none, reading its code throws.
  const response = await fetch(`${signInUrl}/emulator/v1/projects/${PROJECT}/oobCodes`);
  const { oobCodes } = (await response.json()) as {
    oobCodes: { email: string; requestType: string; oobCode: string }[];
  };
  return oobCodes.filter((mail) => mail.email === email && mail.requestType === requestType).at(-1)!.oobCode;
}

/**
 * Leaves the user signed in, with the address verified. Applying the code stands for opening the
 * link in the mail.
 */
async function signUpVerified(email: string): Promise<void> {
  await act.signUp("Ann", email, PASSWORD);
  await applyActionCode(getAuth(), await mailedCode(email, "VERIFY_EMAIL"));
  expect(await act.checkEmailVerified()).toBe(true);
}

/** A service that hides who has an account says "credential" where others name the password. */
const WRONG_PASSWORD = /The provided credential is invalid|The password is incorrect/;
const NO_ACCOUNT = /The provided credential is invalid|The user account was not found/;

test("a new user verifies the address, and is let in", async () => {
  const email = newAddress();
  // The spaces show that name and address are trimmed: the user below has neither.
  await act.signUp(" Ann ", ` ${email} `, PASSWORD);
  expect(await reached("verifying")).toMatchObject({
    kind: "verifying",
    emailSent: true,
    user: { email, displayName: "Ann" },
  });
  expect(await act.checkEmailVerified()).toBe(false);

  await applyActionCode(getAuth(), await mailedCode(email, "VERIFY_EMAIL"));
  expect(await act.checkEmailVerified()).toBe(true);
  expect(state()).toMatchObject({ kind: "authenticated", user: { email }, status: expect.any(Object) });

  await act.signOut();
  expect(state()).toEqual({ kind: "signedOut" });
  // A refused sign-up must also bring the state back, not leave it at an intermediate step.
  await expect(act.signUp("Bob", email, PASSWORD)).rejects.toThrow("The email address is already in use");
  expect(state()).toEqual({ kind: "signedOut" });
});

test("an unverified user is asked for the verification at the next sign-in", async () => {
  const email = newAddress();
  await act.signUp("Ann", email, PASSWORD);
  await act.signOut();
  await act.signIn(email, PASSWORD);
  // Signing in sends no mail, unlike signing up, so the screen must not claim that one is on its
  // way.
  expect(await reached("verifying")).toMatchObject({ emailSent: false });

  const first = await mailedCode(email, "VERIFY_EMAIL");
  await act.sendVerificationEmail();
  // `mailedCode` gives the newest code, so a different one proves that a second mail was sent.
  expect(await mailedCode(email, "VERIFY_EMAIL")).not.toBe(first);
  await act.signOut();
});

test("a wrong password lets nobody in; a reset one does", async () => {
  const email = newAddress();
  await signUpVerified(email);
  await act.signOut();

  await expect(act.signIn(email, "wrong-123")).rejects.toThrow(WRONG_PASSWORD);
  expect(state()).toEqual({ kind: "signedOut" });

  await act.sendPasswordReset(` ${email} `);
  await confirmPasswordReset(getAuth(), await mailedCode(email, "PASSWORD_RESET"), "another34");
  // The old password must stop working, not just the new one start to.
  await expect(act.signIn(email, PASSWORD)).rejects.toThrow(WRONG_PASSWORD);
  await act.signIn(` ${email}`, "another34");
  await reached("authenticated");
  await act.signOut();
});

test("resetting the password of an unknown address succeeds too", async () => {
  // Some services answer with "auth/user-not-found" here, which `sendPasswordReset` swallows;
  // others report success themselves.
  await expect(act.sendPasswordReset(newAddress())).resolves.toBeUndefined();
});

test("a new name shows at once and is there at the next sign-in", async () => {
  const email = newAddress();
  await signUpVerified(email);
  const before = state();
  await act.updateName(" Anna ");
  expect(state()).toMatchObject({ kind: "authenticated", user: { displayName: "Anna" } });
  // The service changes its user record in place, so the name alone would look right even in the
  // old state. Views notice the rename only through a new state object.
  expect(state()).not.toBe(before);

  await act.signOut();
  await act.signIn(email, PASSWORD);
  expect(await reached("authenticated")).toMatchObject({ user: { displayName: "Anna" } });
  await act.signOut();
});

test("a new name stays when a reload from before it ends late", async () => {
  await signUpVerified(newAddress());
  const user = getAuth().currentUser!;
  let endReload = () => {};
  // Holds the reload open until `endReload` is called, then writes the old name back into the
  // record, as an answer from before the rename would. With "once", a later reload is real again.
  jest.spyOn(user, "reload").mockImplementationOnce(async () => {
    await new Promise<void>((resolve) => (endReload = resolve));
    Object.assign(user, { displayName: "Ann" });
  });
  const reload = act.reloadUser();
  await act.updateName("Anna");
  endReload();
  await reload;
  expect(state()).toMatchObject({ user: { displayName: "Anna" } });
  await act.signOut();
});

test("a Google account is let in without verification, the first time and later", async () => {
  const email = newAddress();
  // The emulator takes the plain claims as JSON in place of a signed Google token.
  googleAccount = JSON.stringify({ sub: email, email, email_verified: true, name: "Gina" });
  // The first round creates the account, the second finds it. `time` stands in the comparison so
  // that a failure names its round.
  for (const time of ["first", "second"]) {
    await act.signInWithGoogle();
    const user = { email, displayName: "Gina" };
    expect([time, await reached("authenticated")]).toMatchObject([time, { user }]);
    await act.signOut();
  }
  // Without a token the sign-in ends quietly: no error, and nobody signed in.
  googleAccount = null;
  await act.signInWithGoogle();
  expect(state()).toEqual({ kind: "signedOut" });
});

test("a deleted account is gone", async () => {
  const email = newAddress();
  await signUpVerified(email);
  await act.deleteAccount();
  await reached("signedOut");
  await expect(act.signIn(email, PASSWORD)).rejects.toThrow(NO_ACCOUNT);
});

describe("an expired token", () => {
  // The real clock is kept, because the mock would otherwise call itself.
  const now = Date.now;
  // An ID token is valid for an hour, so with the clock 3,600,000 ms ahead the one at hand counts
  // as expired.
  const anHourLater = () => jest.spyOn(Date, "now").mockImplementation(() => now() + 3_600_000);
  // Without this, later tests would run with the clock an hour ahead.
  afterEach(() => jest.restoreAllMocks());

  // The middle one of a token's three parts holds its claims, as JSON in base64url.
  const isVerified = async () => {
    const claims = (await auth.getIdToken())!.split(".")[1]!;
    return (JSON.parse(Buffer.from(claims, "base64url").toString()) as { email_verified: boolean }).email_verified;
  };

  test("is renewed silently, and contains what has changed", async () => {
    const email = newAddress();
    await act.signUp("Ann", email, PASSWORD);
    await applyActionCode(getAuth(), await mailedCode(email, "VERIFY_EMAIL"));
    // The account is verified by now, but a token keeps the claims with which it was issued.
    expect(await isVerified()).toBe(false);
    anHourLater();
    expect(await isVerified()).toBe(true);
    await act.signOut();
  });

  test("is renewed once for all requests that find it expired, and for all that were refused with it", async () => {
    await signUpVerified(newAddress());
    const old = (await auth.getIdToken())!;
    anHourLater();
    // Asks three times at once and drops duplicates, so a single entry means that the three
    // requests got the same token.
    const askSeveral = async (refused?: string) => [
      ...new Set(await Promise.all([1, 2, 3].map(() => auth.getIdToken(refused)))),
    ];
    const tokens = await askSeveral();
    expect(tokens).toEqual([expect.not.stringMatching(old)]);
    // The refused token is no longer the current one, so the current one is given out without
    // another renewal.
    expect(await askSeveral(old)).toEqual(tokens);
    // Here the current token itself was refused, so it is renewed although it has not expired, and
    // again once for the three.
    expect(await askSeveral(tokens[0]!)).toEqual([expect.not.stringMatching(tokens[0]!)]);
    await act.signOut();
  });

  test("is not renewed for a user who was deleted elsewhere", async () => {
    await signUpVerified(newAddress());
    // Deletes the account directly at the service, so that the session does not hear of it.
    await fetch(`${signInUrl}/identitytoolkit.googleapis.com/v1/accounts:delete?key=demo`, {
      method: "POST",
      headers: { "Content-Type": "application/json" },
      body: JSON.stringify({ idToken: await auth.getIdToken() }),
    });
    // The service is asked for a new token only after the old one has expired, and that is when
    // the deletion shows.
    anHourLater();
    await expect(auth.getIdToken()).rejects.toThrow();
    // Signing out must still work for an account that no longer exists.
    await act.signOut();
    expect(state()).toEqual({ kind: "signedOut" });
  });
});
