import * as v from "valibot";

import { accountStore } from "@/utils/stores";

type DataOwner = {
  uid: string | null;
  /** "requested" by the user, or the time when the session expired; null while signed in. */
  signOut: "requested" | number | null;
  /** When the user confirmed to delete the account; null once the server is known to keep it. */
  deletion: number | null;
};

/** The user whose data the app holds. Stored with the data, so that they never end up with another user. */
export const useDataOwner = accountStore<DataOwner>()(() => ({ uid: null, signOut: null, deletion: null }), {
  name: "owner",
  isUnsent: true,
  kept: {
    uid: v.nullable(v.string()),
    signOut: v.nullable(v.union([v.literal("requested"), v.number()])),
    deletion: v.nullable(v.number()),
  },
});

/** If the app ends before the user is signed out, its next start does it. Unsent data are removed too. */
export const markSignOutRequested = (): void => useDataOwner.setState({ signOut: "requested" });

/** From now on the end of the session counts as the end of the account, after which nothing of it is kept. */
export const markDeletionRequested = (): void => useDataOwner.setState({ deletion: Date.now() });
export const markAccountKept = (): void => useDataOwner.setState({ deletion: null });

const DELETION_LIMIT_MS = 5 * 60_000;

/** Call it when the account exists, or did until now: one that has outlived its deletion by minutes is kept. */
export function forgetFailedDeletion(): void {
  const { deletion } = useDataOwner.getState();
  if (deletion !== null && Date.now() - deletion > DELETION_LIMIT_MS) markAccountKept();
}

const UNSENT_KEPT_MS = 7 * 24 * 60 * 60 * 1000;

/**
 * When the session expired, for instance because the password was changed on another device. Undefined if the user has
 * ended it, and after a week, when unsent data are no longer kept.
 */
export function sessionExpiredAt(): number | undefined {
  const { uid, signOut, deletion } = useDataOwner.getState();
  if (uid === null || signOut === "requested" || deletion !== null) return undefined;
  const expiredAt = signOut ?? Date.now();
  return Math.abs(Date.now() - expiredAt) < UNSENT_KEPT_MS ? expiredAt : undefined;
}
