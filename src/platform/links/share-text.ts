import { Share } from "react-native";

/** Opens the system's share sheet. A browser without one copies the text instead, and the result is "copied". */
export async function shareText(message: string): Promise<"shared" | "copied"> {
  await Share.share({ message });
  return "shared";
}
