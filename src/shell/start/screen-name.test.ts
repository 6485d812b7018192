/*
 * Checks the name reported for each sign-in state: the route segments count only when the user is
 * authenticated, and a group such as "(settings)" leaves no trace in the name.
 */
import type { AuthState } from "@/api/session";

import { screenName } from "./screen-name";

test.each<[AuthState["kind"], string[], string | undefined]>([
  ["signedOut", ["project", "[id]"], "/login"],
  ["authenticating", [], "/login"],
  ["verifying", [], "/verify-email"],
  ["authenticated", [], "/"],
  ["authenticated", ["(settings)", "profile"], "/profile"],
  ["authenticated", ["project", "[id]", "chat"], "/project/[id]/chat"],
  ["hydrating", ["(settings)", "profile"], undefined],
  ["error", [], undefined],
])("%s at %j is %s", (kind, segments, name) => expect(screenName(kind, segments)).toBe(name));
