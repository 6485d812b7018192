import type * as device from "./google-sign-in";
import { FIREBASE_AUTH_EMULATOR_URL } from "../settings";

/** Google's account chooser only exists on phones. In development the emulated Firebase accepts any address instead. */
export const isGoogleSignInAvailable: typeof device.isGoogleSignInAvailable = FIREBASE_AUTH_EMULATOR_URL !== "";

export const loadGoogleSignIn: typeof device.loadGoogleSignIn = async () => ({
  checkPlayServices: async () => {},
  async requestIdToken() {
    const email = window.prompt("Google account", "gina@zephal.test");
    return email ? JSON.stringify({ sub: email, email, email_verified: true, name: email.split("@")[0] }) : null;
  },
  signOut: async () => {},
});
