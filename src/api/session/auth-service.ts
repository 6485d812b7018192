import { getApp, getApps, initializeApp } from "firebase/app";
import {
  connectAuthEmulator,
  createUserWithEmailAndPassword,
  deleteUser,
  getAdditionalUserInfo,
  getAuth,
  GoogleAuthProvider,
  initializeAuth,
  onAuthStateChanged,
  sendEmailVerification,
  sendPasswordResetEmail,
  signInWithCredential,
  signInWithEmailAndPassword,
  signOut,
  updateProfile,
  type Auth,
  type User,
} from "firebase/auth";
import { createMMKV } from "react-native-mmkv";

import { onStorageChangedElsewhere } from "@/platform/other-tabs";
import {
  FIREBASE_API_KEY,
  FIREBASE_APP_ID,
  FIREBASE_AUTH_EMULATOR_URL,
  FIREBASE_PROJECT_ID,
} from "@/platform/settings";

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
  /** Null when nobody is signed in. Waits until a session kept from the last run has been read. */
  getIdToken(forceRefresh?: boolean): Promise<string | null>;
  signIn(email: string, password: string): Promise<void>;
  createAccount(email: string, password: string): Promise<AuthUser>;
  signInWithGoogle(googleIdToken: string): Promise<{ user: AuthUser; isNewUser: boolean }>;
  /** The calls from here to `deleteAccount` concern the current user. */
  setDisplayName(name: string): Promise<void>;
  reload(): Promise<void>;
  sendVerificationEmail(): Promise<void>;
  deleteAccount(): Promise<void>;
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

function createAuthService(connect: () => Connection): AuthService {
  let connection: Connection | undefined;
  const connected = () => (connection ??= connect());
  const auth = () => connected().auth;

  function signedInUser(): User {
    const user = auth().currentUser;
    if (!user) throw Object.assign(new Error("Nobody is signed in."), { code: "auth/no-current-user" });
    return user;
  }

  return {
    currentUser: () => auth().currentUser,
    async getIdToken(forceRefresh = false) {
      await connected().isStarted;
      return (await auth().currentUser?.getIdToken(forceRefresh)) ?? null;
    },
    async signIn(email, password) {
      await signInWithEmailAndPassword(auth(), email, password);
    },
    async createAccount(email, password) {
      return (await createUserWithEmailAndPassword(auth(), email, password)).user;
    },
    async signInWithGoogle(googleIdToken) {
      const result = await signInWithCredential(auth(), GoogleAuthProvider.credential(googleIdToken));
      return { user: result.user, isNewUser: getAdditionalUserInfo(result)?.isNewUser ?? false };
    },
    setDisplayName: async (displayName) => updateProfile(signedInUser(), { displayName }),
    reload: async () => signedInUser().reload(),
    sendVerificationEmail: async () => sendEmailVerification(signedInUser()),
    deleteAccount: async () => deleteUser(signedInUser()),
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
}

function connectToFirebase(): Connection {
  if (getApps().length > 0) return { auth: getAuth(getApp()), isStarted: Promise.resolve() }; // This file ran again after an edit.
  const app = initializeApp({ apiKey: FIREBASE_API_KEY, projectId: FIREBASE_PROJECT_ID, appId: FIREBASE_APP_ID });
  const { persistence, handOver } = keptSignIn(createMMKV({ id: "sign-in" }));
  const auth = initializeAuth(app, { persistence });
  if (FIREBASE_AUTH_EMULATOR_URL) connectAuthEmulator(auth, FIREBASE_AUTH_EMULATOR_URL, { disableWarnings: true });
  const isStarted = auth.authStateReady().then(handOver);
  void isStarted.then(() => onStorageChangedElsewhere(() => void handOver()));
  return { auth, isStarted };
}

export const authService = createAuthService(connectToFirebase);
