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

import { onStorageChangedElsewhere } from "@/platform/device/other-tabs";
import {
  FIREBASE_API_KEY,
  FIREBASE_APP_ID,
  FIREBASE_AUTH_EMULATOR_URL,
  FIREBASE_PROJECT_ID,
} from "@/platform/settings";

import { SessionExpiredError } from "../errors";
import { authErrorCode, SESSION_ENDED } from "./auth-errors";
import { keptSignIn } from "./kept-sign-in";

/**
 * The sign-in service's own record of the user. The service changes it in place, so a view selects single
 * fields of it: the record itself is the same before and after a rename.
 */
export type AuthUser = Readonly<
  Pick<User, "uid" | "email" | "displayName" | "photoURL" | "emailVerified" | "getIdToken">
> & {
  readonly providerData: readonly { readonly providerId: string }[];
};

/** Failures carry a `code` that begins with "auth/". */
export type AuthService = {
  currentUser(): AuthUser | null;
  /**
   * Null when nobody is signed in. Waits until a session kept from the last run has been read. Gives another token than
   * the one that the server has refused.
   */
  getIdToken(refused?: string): Promise<string | null>;
  /** This and the next two tell who somebody is. Only `enter` makes that the current user. */
  checkPassword(email: string, password: string): Promise<AuthUser>;
  createAccount(email: string, password: string): Promise<AuthUser>;
  checkGoogleToken(googleIdToken: string): Promise<{ user: AuthUser; isNewUser: boolean }>;
  enter(user: AuthUser): Promise<void>;
  setDisplayName(user: AuthUser, name: string): Promise<void>;
  sendVerificationEmail(user: AuthUser): Promise<void>;
  /** Looks the current user up. */
  reload(): Promise<void>;
  sendPasswordReset(email: string): Promise<void>;
  signOut(): Promise<void>;
  /** Tells who is signed in: once soon after the call, then at each sign-in and sign-out. Returns the way to stop. */
  onUserChange(listener: (user: AuthUser | null) => void): () => void;
};

type Connection = {
  auth: Auth;
  /** Settles once whoever was signed in at the end of the last run is the current user again. */
  isStarted: Promise<void>;
};

/** After an edit this file runs again, and its apps are there already. */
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
  const { persistence, handOver } = keptSignIn(createMMKV({ id: "sign-in" }));
  const started = startAuth(persistence);
  const isStarted = started.authStateReady().then(handOver);
  void isStarted.then(() => onStorageChangedElsewhere(() => void handOver()));
  return { auth: started, isStarted };
}

let connection: Connection | undefined;
const connected = () => (connection ??= connect());
const auth = () => connected().auth;

/** Where people are told apart before one of them is let in: what comes of it too late can be left alone. */
function entrance(): Auth {
  const app = findApp("entrance");
  return app ? getAuth(app) : startAuth(inMemoryPersistence, "entrance");
}

/** Requests that need a new token at the same time, as after a long sleep, wait for the same one. */
function shared(askForToken: (user: User) => Promise<string>) {
  const asked = new WeakMap<User, Promise<string>>();
  return (user: User): Promise<string> => {
    const token = asked.get(user) ?? askForToken(user).finally(() => asked.delete(user));
    asked.set(user, token);
    return token;
  };
}
const currentToken = shared((user) => user.getIdToken());
const newToken = shared((user) => user.getIdToken(true));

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
    return (await signInWithEmailAndPassword(entrance(), email, password)).user;
  },
  async createAccount(email, password) {
    return (await createUserWithEmailAndPassword(entrance(), email, password)).user;
  },
  async checkGoogleToken(googleIdToken) {
    const result = await signInWithCredential(entrance(), GoogleAuthProvider.credential(googleIdToken));
    return { user: result.user, isNewUser: getAdditionalUserInfo(result)?.isNewUser ?? false };
  },
  enter: async (user) => updateCurrentUser(auth(), user as User),
  setDisplayName: async (user, displayName) => updateProfile(user as User, { displayName }),
  sendVerificationEmail: async (user) => sendEmailVerification(user as User),
  reload: async () => auth().currentUser?.reload(),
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
