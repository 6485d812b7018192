import type { AuthState } from "@/api/session";

/**
 * The name of the open screen, "/project/[id]/chat" for every project's chats. None while it isn't settled
 * which screen to show; the last name then stays.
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
