import { createServer } from "node:http";
import type { AddressInfo } from "node:net";

import { deleteApp, initializeApp } from "firebase/app";
import { connectAuthEmulator, initializeAuth, type Auth } from "firebase/auth";

import { createSignInStorage } from "./sign-in-storage";

const KEY = "firebase:authUser:key:[DEFAULT]";
const record = (uid: string) =>
  JSON.stringify({
    uid,
    emailVerified: true,
    isAnonymous: false,
    providerData: [],
    stsTokenManager: { accessToken: "token", refreshToken: "refresh", expirationTime: Date.now() + 3_600_000 },
  });

const stored = new Map<string, string>();
const storage = {
  getString: (key: string) => stored.get(key),
  set: (key: string, text: string) => void stored.set(key, text),
  clearAll: () => stored.clear(),
};

/** The sign-in service: its response to every call, and the number of calls. */
const service = { status: 503, message: "", calls: 0 };
const server = createServer((request, response) => {
  service.calls += 1;
  response.writeHead(service.status, { "Content-Type": "application/json" });
  response.end(JSON.stringify({ error: { code: service.status, message: service.message } }));
});
beforeAll(() => new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve)));
afterAll(() => server.close());

async function start() {
  const { persistence, signInStoredUser, isUserReplaced } = createSignInStorage(storage);
  const auth = initializeAuth(initializeApp({ apiKey: "key" }), { persistence });
  connectAuthEmulator(auth, `http://127.0.0.1:${(server.address() as AddressInfo).port}`, { disableWarnings: true });
  await auth.authStateReady();
  await signInStoredUser();
  return { auth, signInStoredUser, isUserReplaced };
}

let auth: Auth;
beforeEach(() => jest.spyOn(console, "warn").mockImplementation(() => {}));
afterEach(async () => {
  stored.clear();
  await deleteApp(auth.app);
  jest.restoreAllMocks();
});

test.each([
  { word: "UNAVAILABLE", status: 503, staysIn: true },
  { word: "TOO_MANY_ATTEMPTS_TRY_LATER", status: 429, staysIn: true },
  { word: "USER_DISABLED", status: 400, staysIn: false },
  { word: "USER_NOT_FOUND", status: 400, staysIn: false },
  { word: "TOKEN_EXPIRED", status: 400, staysIn: false },
])(
  "a stored user is signed in without a call, and stays so after $word: $staysIn",
  async ({ word, status, staysIn }) => {
    Object.assign(service, { status, message: word, calls: 0 });
    stored.set(KEY, record("ann"));
    ({ auth } = await start());
    expect(auth.currentUser?.uid).toBe("ann");
    expect(service.calls).toBe(0);

    await expect(auth.currentUser?.reload()).rejects.toThrow();
    expect(service.calls).toBe(1);
    expect(auth.currentUser !== null).toBe(staysIn);
    expect(stored.has(KEY)).toBe(staysIn);
  },
);

test("another user in the storage replaces the current one", async () => {
  stored.set(KEY, record("ann"));
  const { auth: current, signInStoredUser, isUserReplaced } = await start();
  auth = current;
  stored.set(KEY, record("ann").replace("token", "renewed"));
  expect(isUserReplaced()).toBe(false);
  stored.set(KEY, record("ben"));
  expect(isUserReplaced()).toBe(true);
  await signInStoredUser();
  expect(auth.currentUser?.uid).toBe("ben");
  stored.delete(KEY);
  await signInStoredUser();
  expect(auth.currentUser).toBeNull();
});

test("an unreadable record signs nobody in", async () => {
  stored.set(KEY, '{"uid": "an');
  ({ auth } = await start());
  expect(auth.currentUser).toBeNull();
});
