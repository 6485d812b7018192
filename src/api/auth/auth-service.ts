import { getApps, initializeApp } from "firebase/app";
import {
  connectAuthEmulator,
  createUserWithEmailAndPassword,
  getAdditionalUserInfo,
  getAuth,
  GoogleAuthProvider,
  initializeAuth,
  inMemoryPersistence,
  onAuthStateChanged,
  sendEmailVerification,
  sendPasswordResetEmail,
  signInWithCredential,
  signInWithEmailAndPassword,
  signOut,
  updateCurrentUser,
  updateProfile,
  type Auth,
  type Persistence,
  type User,
} from "firebase/auth";
import { createMMKV } from "react-native-mmkv";

import { onStorageChangedElsewhere, restartTab } from "@/platform/device/other-tabs";
import {
  FIREBASE_API_KEY,
  FIREBASE_APP_ID,
  FIREBASE_AUTH_EMULATOR_URL,
  FIREBASE_PROJECT_ID,
} from "@/platform/settings";

import { SessionExpiredError } from "../errors";
import { authErrorCode, SESSION_ENDED } from "./auth-errors";
import { createSignInStorage } from "./sign-in-storage";

/**
 * The SDK's user object. The SDK changes it in place, so a view has to select single fields of it: the object is the
 * same before and after a rename.
 */
export type AuthUser = Readonly<
  Pick<User, "uid" | "email" | "displayName" | "photoURL" | "emailVerified" | "getIdToken">
> & {
  readonly providerData: readonly { readonly providerId: string }[];
};

/** Errors have a `code` that begins with "auth/". */
export type AuthService = {
  currentUser(): AuthUser | null;
  /**
   * Null when nobody is signed in. Waits until the stored user has been read. Returns a new token if the current one is
   * `refused`, the token that the server hasn't accepted.
   */
  getIdToken(refused?: string): Promise<string | null>;
  /** This and the next two only check who the user is. `setCurrentUser` signs them in. */
  checkPassword(email: string, password: string): Promise<AuthUser>;
  createAccount(email: string, password: string): Promise<AuthUser>;
  checkGoogleToken(googleIdToken: string): Promise<{ user: AuthUser; isNewUser: boolean }>;
  setCurrentUser(user: AuthUser): Promise<void>;
  setDisplayName(user: AuthUser, name: string): Promise<void>;
  sendVerificationEmail(user: AuthUser): Promise<void>;
  /** Loads the current user's data from the sign-in service. */
  reload(): Promise<void>;
  sendPasswordReset(email: string): Promise<void>;
  signOut(): Promise<void>;
  /**
   * Calls the listener with the user, soon after the call and at each sign-in and sign-out. Returns a function that
   * stops this.
   */
  onUserChange(listener: (user: AuthUser | null) => void): () => void;
};

type Connection = {
  auth: Auth;
  /** Resolves once the stored user is the current user again. */
  isStarted: Promise<void>;
};

/** In development this file runs again after each edit, and the SDK's apps exist already. */
const findApp = (wanted: string) => getApps().find(({ name }) => name === wanted);

function startAuth(persistence: Persistence, name?: string): Auth {
  const options = { apiKey: FIREBASE_API_KEY, projectId: FIREBASE_PROJECT_ID, appId: FIREBASE_APP_ID };
  const started = initializeAuth(initializeApp(options, name), { persistence });
  if (FIREBASE_AUTH_EMULATOR_URL) connectAuthEmulator(started, FIREBASE_AUTH_EMULATOR_URL, { disableWarnings: true });
  return started;
}

function connect(): Connection {
  const app = findApp("[DEFAULT]");
  if (app) return { auth: getAuth(app), isStarted: Promise.resolve() };
  const { persistence, signInStoredUser, isUserReplaced } = createSignInStorage(createMMKV({ id: "sign-in" }));
  const started = startAuth(persistence);
  const isStarted = started.authStateReady().then(signInStoredUser);
  void isStarted.then(() =>
    onStorageChangedElsewhere(() => {
      // Clearing this tab's data would also clear what the other one has stored for the next user.
      if (isUserReplaced()) restartTab();
      else void signInStoredUser();
    }),
  );
  return { auth: started, isStarted };
}

let connection: Connection | undefined;
const connected = () => (connection ??= connect());
const auth = () => connected().auth;

/**
 * A second instance of the SDK, for checking passwords and Google tokens. It doesn't change the current user, so the
 * result of a cancelled attempt can be ignored.
 */
function credentialAuth(): Auth {
  const app = findApp("credentials");
  return app ? getAuth(app) : startAuth(inMemoryPersistence, "credentials");
}

/** When several requests need a new token at the same time, only one is requested for all. */
function shareRequests(requestToken: (user: User) => Promise<string>) {
  const pending = new WeakMap<User, Promise<string>>();
  return (user: User): Promise<string> => {
    const token = pending.get(user) ?? requestToken(user).finally(() => pending.delete(user));
    pending.set(user, token);
    return token;
  };
}
const currentToken = shareRequests((user) => user.getIdToken());
const newToken = shareRequests((user) => user.getIdToken(true));

/** How many names this device has saved. */
let renames = 0;

export const authService: AuthService = {
  currentUser: () => auth().currentUser,
  async getIdToken(refused) {
    await connected().isStarted;
    const user = auth().currentUser;
    if (!user) return null;
    try {
      const token = await currentToken(user);
      return token === refused ? await newToken(user) : token;
    } catch (failure) {
      throw authErrorCode(failure) === SESSION_ENDED ? new SessionExpiredError() : failure;
    }
  },
  async checkPassword(email, password) {
    return (await signInWithEmailAndPassword(credentialAuth(), email, password)).user;
  },
  async createAccount(email, password) {
    return (await createUserWithEmailAndPassword(credentialAuth(), email, password)).user;
  },
  async checkGoogleToken(googleIdToken) {
    const result = await signInWithCredential(credentialAuth(), GoogleAuthProvider.credential(googleIdToken));
    return { user: result.user, isNewUser: getAdditionalUserInfo(result)?.isNewUser ?? false };
  },
  setCurrentUser: async (user) => updateCurrentUser(auth(), user as User),
  async setDisplayName(user, displayName) {
    await updateProfile(user as User, { displayName });
    renames += 1;
  },
  sendVerificationEmail: async (user) => sendEmailVerification(user as User),
  async reload() {
    const before = renames;
    await auth().currentUser?.reload();
    // A response that was already on its way has brought the old name back.
    if (renames !== before) await authService.reload();
  },
  sendPasswordReset: async (email) => sendPasswordResetEmail(auth(), email),
  signOut: async () => signOut(auth()),
  onUserChange(listener) {
    let stop: (() => void) | undefined;
    let isStopped = false;
    void connected().isStarted.then(() => {
      if (!isStopped) stop = onAuthStateChanged(auth(), listener);
    });
    return () => {
      isStopped = true;
      stop?.();
    };
  },
};
