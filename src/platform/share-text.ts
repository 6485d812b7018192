import { Share } from "react-native";

const warn = (failure: unknown) => console.warn("The text could not be shared", failure);

/** Opens the system's share sheet, which tells the user whatever there is to tell. */
export function shareText(message: string, onFailure: (failure: unknown) => void = warn): void {
  Share.share({ message }).catch(onFailure);
}
