import { useAuth } from "@/api/session";
import { useText } from "@/i18n";
import { splitCharacters } from "@/utils/characters";

export type AccountIdentity = { name: string; initials: string; pictureUrl: string | undefined };

/** "AL" for "Ann Lee"; the first letter of an email address. */
export function initialsOf(name: string): string {
  const firstLetters = name.split(/\s+/).flatMap((word) => splitCharacters(word).slice(0, 1));
  return firstLetters.slice(0, 2).join("").toUpperCase();
}

/**
 * A field of the signed-in user; empty if it isn't set. Views have to select single fields, because the user object is
 * the same before and after a rename.
 */
export const useUserField = (field: "displayName" | "email" | "photoURL"): string =>
  useAuth(({ state }) => (state.kind === "authenticated" && state.user[field]) || "");

/** The name, initials and photo that the app shows for the signed-in user. */
export function useAccountIdentity(): AccountIdentity {
  const t = useText();
  const displayName = useUserField("displayName");
  const email = useUserField("email");
  const pictureUrl = useUserField("photoURL") || undefined;
  const name = displayName || email || t("settings.account");
  return { name, initials: initialsOf(name), pictureUrl };
}
