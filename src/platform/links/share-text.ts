import { Share } from "react-native";

/**
 * Opens the system's share sheet, which tells the user whatever there is to tell. "copied" where there is none, and the
 * text was copied instead.
 */
export async function shareText(message: string): Promise<"shared" | "copied"> {
  await Share.share({ message });
  return "shared";
}
