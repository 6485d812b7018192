import { TurboModuleRegistry } from "react-native";

export type GoogleSignIn = {
  /** Lets the system offer its update when Google Play services are out of date. */
  checkPlayServices(): Promise<void>;
  /** The ID token of the chosen Google account; null when the user closed the chooser. */
  requestIdToken(): Promise<string | null>;
  signOut(): Promise<void>;
};

/** Some builds come without the component, and to import its package then fails. */
export const isGoogleSignInAvailable = Boolean(TurboModuleRegistry.get("RNGoogleSignin"));

export async function loadGoogleSignIn(webClientId: string): Promise<GoogleSignIn> {
  const { GoogleSignin } = await import("@react-native-google-signin/google-signin");
  GoogleSignin.configure({ webClientId });
  return {
    async checkPlayServices() {
      await GoogleSignin.hasPlayServices({ showPlayServicesUpdateDialog: true });
    },
    async requestIdToken() {
      const answer = await GoogleSignin.signIn();
      if (answer.type !== "success") return null;
      if (!answer.data.idToken) throw new Error("Google returned no ID token.");
      return answer.data.idToken;
    },
    async signOut() {
      await GoogleSignin.signOut();
    },
  };
}
