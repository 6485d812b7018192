import { useAuth } from "@/api/session";
import { useText } from "@/i18n";

export type AccountIdentity = { name: string; initials: string; pictureUrl: string | undefined };

/** "Ann Lee" is "AL"; an address is its first letter. */
export function initialsOf(name: string): string {
  const firstLetters = name.split(/\s+/).flatMap((word) => Array.from(word).slice(0, 1));
  return firstLetters.slice(0, 2).join("").toUpperCase();
}

/** Empty when the signed-in user has none. A rename changes the user's record in place, so it is read field by field. */
export const useUserField = (field: "displayName" | "email" | "photoURL"): string =>
  useAuth(({ state }) => (state.kind === "authenticated" && state.user[field]) || "");

/** How the app names and pictures the signed-in account. */
export function useAccountIdentity(): AccountIdentity {
  const t = useText();
  const displayName = useUserField("displayName");
  const email = useUserField("email");
  const pictureUrl = useUserField("photoURL") || undefined;
  const name = displayName || email || t("settings.account");
  return { name, initials: initialsOf(name), pictureUrl };
}
