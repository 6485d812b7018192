import type { AuthState } from "@/api/session";

/**
 * The name of the open screen for analytics, such as "/project/[id]/chat". Undefined while the app decides which screen
 * to show.
 */
export function screenName(kind: AuthState["kind"], segments: readonly string[]): string | undefined {
  switch (kind) {
    case "signedOut":
    case "authenticating":
      return "/login";
    case "verifying":
      return "/verify-email";
    case "authenticated":
      return "/" + segments.filter((segment) => !segment.startsWith("(")).join("/");
    default:
      return undefined;
  }
}
