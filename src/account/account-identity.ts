import { useAuth, type AuthState } from "@/api/session";
import { useText } from "@/i18n";

export type AccountIdentity = { name: string; initials: string; pictureUrl: string | undefined };

/** "Ann Lee" is "AL"; an address is its first letter. */
export function initialsOf(name: string): string {
  return name
    .split(/\s+/)
    .map((word) => word.charAt(0))
    .join("")
    .slice(0, 2)
    .toUpperCase();
}

const userOf = (state: AuthState) => (state.kind === "authenticated" ? state.user : undefined);

/** How the app names and pictures the signed-in account. */
export function useAccountIdentity(): AccountIdentity {
  const t = useText();
  const user = useAuth(({ state }) => userOf(state));
  const name = user?.displayName || user?.email || t("settings.account");
  return { name, initials: initialsOf(name), pictureUrl: user?.photoURL || undefined };
}
