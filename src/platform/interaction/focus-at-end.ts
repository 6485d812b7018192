import type { TextInput } from "react-native";

/** Goes on writing where the text ends; a phone's field puts the caret there itself. */
export const focusAtEnd = (field: TextInput | null) => field?.focus();
