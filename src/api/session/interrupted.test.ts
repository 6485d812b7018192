import * as v from "valibot";

import { FIREBASE_API_KEY } from "@/platform/settings";

/** What is stored on the device, by storage and key. It outlives the app. */
let mockDisk: Record<string, Record<string, string>> = {};
let mockOnWrite = () => {};
jest.mock("react-native-mmkv", () => ({
  createMMKV({ id }: { id: string }) {
    const values = () => (mockDisk[id] ??= {});
    const write = (change: () => void) => (change(), mockOnWrite());
    return {
      getString: (key: string) => values()[key],
      getAllKeys: () => Object.keys(values()),
      set: (key: string, value: string) => write(() => (values()[key] = value)),
      remove: (key: string) => write(() => delete values()[key]),
      clearAll: () => write(() => (mockDisk[id] = {})),
    };
  },
}));

jest.mock("@/platform/device/clear-cached-data", () => ({ clearCachedData: () => void delete mockDisk.cache }));

const SIGNED_IN = {
  cache: { photo: "Ann's photo" },
  "sign-in": {
    [`firebase:authUser:${FIREBASE_API_KEY}:[DEFAULT]`]: JSON.stringify({
      uid: "ann",
      emailVerified: true,
      isAnonymous: false,
      providerData: [],
      stsTokenManager: { accessToken: "token", refreshToken: "refresh", expirationTime: Date.now() + 3_600_000 },
    }),
  },
};

/**
 * Starts the app with what is stored, until it shows its first screen. The server asks for a new token, as it does when
 * it doesn't know the user.
 */
async function start({ deleteData = async () => {} } = {}) {
  jest.resetModules();
  const { QueryClient } = jest.requireActual<typeof import("@tanstack/react-query")>("@tanstack/react-query");
  const { accountStore } = jest.requireActual<typeof import("@/utils/stores")>("@/utils/stores");
  const { restoreQueries } = jest.requireActual<typeof import("@/utils/stored-queries")>("@/utils/stored-queries");
  const { authService } = jest.requireActual<typeof import("../auth/auth-service")>("../auth/auth-service");
  const { createSession } = jest.requireActual<typeof import("./create-session")>("./create-session");

  const useLetter = accountStore<{ text: string }>()(() => ({ text: "" }), {
    name: "letter",
    isUnsent: true,
    kept: { text: v.string() },
  });
  const { useAuth, bindAuth } = createSession({
    auth: authService,
    google: { isAvailable: false, load: () => Promise.reject(new Error("There is none")) },
    account: {
      initialize: async () => {},
      deleteData,
      statusQuery: () => ({
        queryKey: ["status"],
        queryFn: async () => ({ data: { userPlan: (await authService.getIdToken("token")) ?? "none" } }),
      }),
    },
  });
  const queryClient = new QueryClient({ defaultOptions: { queries: { retry: false, gcTime: Infinity } } });
  restoreQueries(queryClient);
  const kinds: string[] = [];
  await new Promise<void>((resolve) => {
    useAuth.subscribe(({ state: { kind } }) => {
      kinds.push(kind);
      if (kind !== "booting" && kind !== "hydrating") resolve();
    });
    bindAuth(queryClient);
  });
  return { auth: useAuth.getState, kinds, queryClient, useLetter };
}

const TOKENS = { access_token: "token", refresh_token: "refresh", expires_in: "3600" };
const offline = () => Promise.reject(new TypeError("Failed to fetch"));
const refused = async () => Response.json({ error: { code: 400, message: "USER_NOT_FOUND" } }, { status: 400 });

test.each([
  { name: "a log-out, even offline", isDeletion: false, signInService: offline },
  { name: "a deletion of the account", isDeletion: true, signInService: refused },
])("the next start completes $name, whenever the app has ended", async ({ isDeletion, signInService }) => {
  const fetched = jest.spyOn(globalThis, "fetch");
  fetched.mockImplementation(async () => Response.json({ users: [{ localId: "ann" }], ...TOKENS }));
  mockDisk = structuredClone(SIGNED_IN);
  /** What was stored after each change. */
  const moments: (typeof mockDisk)[] = [];
  const watch = () => {
    mockOnWrite = () => void moments.push(structuredClone(mockDisk));
    mockOnWrite();
  };
  const { auth, kinds, queryClient, useLetter } = await start({ deleteData: async () => watch() });
  expect(kinds.at(-1)).toBe("authenticated");
  useLetter.setState({ text: "Ann's letter" });
  const change = { mutationFn: () => new Promise((resolve) => setTimeout(resolve, 20)) };
  void queryClient.getMutationCache().build(queryClient, change).execute(undefined);
  const done = isDeletion ? auth().deleteAccount() : auth().signOut();
  if (!isDeletion) watch();
  await done;
  mockOnWrite = () => {};

  fetched.mockImplementation(signInService);
  expect(moments.length).toBeGreaterThan(5);
  for (const moment of moments) {
    mockDisk = moment;
    const next = await start();
    expect(next.auth().state).toEqual({ kind: "signedOut" });
    expect(next.kinds).not.toContain("authenticated");
    expect(JSON.stringify(mockDisk)).not.toMatch(/ann/i);
  }
});
