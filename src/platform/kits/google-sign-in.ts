import { TurboModuleRegistry } from "react-native";

export type GoogleSignIn = {
  /** Lets the system offer its update when Google Play services are out of date. */
  checkPlayServices(): Promise<void>;
  /** The ID token of the chosen Google account; null when the user closed the chooser. */
  requestIdToken(): Promise<string | null>;
  signOut(): Promise<void>;
};

/** A build may lack the native module; importing the package would throw then. */
export const isGoogleSignInAvailable = Boolean(TurboModuleRegistry.get("RNGoogleSignin"));

export async function loadGoogleSignIn(webClientId: string): Promise<GoogleSignIn> {
  const { GoogleSignin } = await import("@react-native-google-signin/google-signin");
  GoogleSignin.configure({ webClientId });
  return {
    async checkPlayServices() {
      await GoogleSignin.hasPlayServices({ showPlayServicesUpdateDialog: true });
    },
    async requestIdToken() {
      // Otherwise Google takes the account used last without asking, which may be another person's.
      await GoogleSignin.signOut();
      const response = await GoogleSignin.signIn();
      if (response.type !== "success") return null;
      if (!response.data.idToken) throw new Error("Google returned no ID token.");
      return response.data.idToken;
    },
    async signOut() {
      await GoogleSignin.signOut();
    },
  };
}
