import type { UserStatus } from "../records";
import type { AuthUser } from "./auth-service";

/** How far the app has got with whoever is signed in. A change always makes a new value. */
export type AuthState =
  | { kind: "booting" }
  | { kind: "signedOut" }
  | { kind: "authenticating" }
  /** `emailSent` is true only right after the sign-up that sent the verification mail. */
  | { kind: "verifying"; user: AuthUser; emailSent: boolean }
  | { kind: "hydrating"; user: AuthUser }
  /** `status` is the one of the sign-in; the server-state cache holds the current one. */
  | { kind: "authenticated"; user: AuthUser; status: UserStatus }
  | { kind: "error"; message: string };

/** Only a password account proves its address by mail; Google has proved its own. */
export function needsEmailVerification(user: AuthUser): boolean {
  return !user.emailVerified && user.providerData.some(({ providerId }) => providerId === "password");
}
